namespace Vexillora.Server.Matches;

/// <summary>A holiday or other occasion that the game celebrates, such as Easter.</summary>
/// <param name="Sale">Name of the sale in the market during the occasion; empty if there is none.</param>
/// <param name="Gift">Name of the gift that players can find on the map in matches.</param>
/// <param name="Decoration">Name of the garland that decorates the screens; empty for none.</param>
/// <param name="Days">Returns the first and the last day of the occasion, given the year in which it begins.</param>
public sealed record Holiday(string Sale, string Gift, string Decoration, Func<int, (DateOnly First, DateOnly Last)> Days);

/// <summary>All occasions that the game celebrates, with their dates.</summary>
public static class Holidays
{
    /// <summary>
    /// Names of the gifts that players can find on the map in matches. "GIFT" is the usual one; the others are for occasions, such as Easter.
    /// </summary>
    public static readonly IReadOnlyList<string> Gifts = ["GIFT", "CHRISTMAS", "VALENTINE", "EASTER", "HALLOWEEN", "BIRTHDAY20", "FOOTBALL"];

    public static readonly IReadOnlyList<Holiday> All =
    [
        new("", "CHRISTMAS", "Garland_xmas", year => (new(year, 12, 15), new(year, 12, 26))),
        new("NEWYEAR", "CHRISTMAS", "Garland_xmas", year => (new(year, 12, 27), new(year + 1, 1, 6))),
        new("VALENTINE", "VALENTINE", "Garland_valentine", year => (new(year, 2, 10), new(year, 2, 16))),
        new("EASTER", "EASTER", "Garland_easter", year => (Easter(year).AddDays(-2), Easter(year).AddDays(1))),
        new("DRAGONFOUNDATION", "GIFT", "Garland_birthday", year => (new(year, 6, 1), new(year, 6, 7))),
        new("", "HALLOWEEN", "Garland_halloween", year => (new(year, 10, 25), new(year, 11, 2))),
        new("BLACKFRIDAY", "GIFT", "", year => (LastFridayOfNovember(year), LastFridayOfNovember(year).AddDays(3))),
    ];

    /// <summary>Finds the occasion that is celebrated on a day, with its first and last day; null for none.</summary>
    public static (Holiday Holiday, DateOnly First, DateOnly Last)? On(DateOnly day) =>
        (from holiday in All
         from year in (int[])[day.Year, day.Year - 1]
         let days = holiday.Days(year)
         where day >= days.First && day <= days.Last
         select ((Holiday, DateOnly, DateOnly)?)(holiday, days.First, days.Last)).FirstOrDefault();

    /// <summary>Returns the name of the gift that players can find on the map in matches on this day.</summary>
    public static string GiftOf(DateTimeOffset now) => On(DateOnly.FromDateTime(now.Date))?.Holiday.Gift ?? "GIFT";

    static DateOnly LastFridayOfNovember(int year)
    {
        var last = new DateOnly(year, 11, 30);
        return last.AddDays(-((last.DayOfWeek - DayOfWeek.Friday + 7) % 7));
    }

    /// <summary>Calculates the date of Easter Sunday in the Gregorian calendar.</summary>
    public static DateOnly Easter(int year)
    {
        var golden = year % 19;
        var century = year / 100;
        var moon = (century - century / 4 - (8 * century + 13) / 25 + 19 * golden + 15) % 30;
        moon -= moon / 28 * (1 - 29 / (moon + 1) * ((21 - golden) / 11));
        var weekday = (year + year / 4 + moon + 2 - century + century / 4) % 7;
        var fromMarch = moon - weekday;
        var month = 3 + (fromMarch + 40) / 44;
        return new DateOnly(year, month, fromMarch + 28 - 31 * (month / 4));
    }
}
