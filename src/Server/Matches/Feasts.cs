namespace Vexillora.Server.Matches;

/// <summary>Which gift lies on the maps at what time of the year.</summary>
public static class Feasts
{
    public static readonly IReadOnlyList<string> Gifts = ["GIFT", "CHRISTMAS", "VALENTINE", "EASTER", "HALLOWEEN", "BIRTHDAY20", "FOOTBALL"];

    public static string GiftOf(DateTimeOffset now)
    {
        var day = DateOnly.FromDateTime(now.Date);
        var easter = Easter(day.Year);
        return (day.Month, day.Day) switch
        {
            (12, >= 15) or (1, <= 6) => "CHRISTMAS",
            (2, >= 10 and <= 16) => "VALENTINE",
            (10, >= 25) or (11, <= 2) => "HALLOWEEN",
            _ => day >= easter.AddDays(-2) && day <= easter.AddDays(1) ? "EASTER" : "GIFT",
        };
    }

    /// <summary>Easter Sunday of the Gregorian calendar.</summary>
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
