using Vexillora.Server.Players;
using Vexillora.Server.Season;

namespace Vexillora.Server.Ranklists;

/// <summary>
/// The computer's people, who live in the ranklists of a server where few others play. They are always the same,
/// need no storage, and earn their points with the days of the season.
/// </summary>
sealed record Resident(int Id, string Name, int Language, int Soldier, int Sex, double Talent)
{
    private static readonly string[] First =
    [
        "Brave", "Iron", "Swift", "Quiet", "Golden", "Merry", "Clever", "Old", "Young", "Wild", "Silver", "Red", "Stout", "Lucky", "Proud",
        "Grey", "Sly", "Bold", "Humble", "Stormy", "Noble", "Sleepy", "Frosty", "Gentle", "Rusty", "Sharp", "Grim", "Jolly", "Patient", "Royal",
    ];

    private static readonly string[] Last =
    [
        "Badger", "Falcon", "Otter", "Raven", "Hare", "Stag", "Wolf", "Bear", "Owl", "Heron", "Lynx", "Boar", "Swan", "Viper", "Marten",
        "Magpie", "Hound", "Crow", "Fox", "Toad", "Goose", "Mole", "Kite", "Wren", "Trout", "Pike", "Mare", "Ram", "Goat", "Bee",
    ];

    public const int FirstId = 101;

    /// <summary>Nine hundred; the numbers below those of real players are theirs.</summary>
    public static readonly Resident[] All = [.. Enumerable.Range(0, First.Length * Last.Length).Select(Create)];

    private static Resident Create(int number)
    {
        var luck = new Random(number);
        // Few are very good: the square pulls most of them down.
        var talent = luck.NextDouble() * luck.NextDouble();
        return new Resident(FirstId + number, $"{First[number % First.Length]} {Last[number / First.Length]}", 1 + luck.Next(Languages.Ids.Length - 1),
            Soldier: 1 + (int)(talent * 21), Sex: 1 + luck.Next(2), talent);
    }

    /// <summary>What he earns on a full day: from two weak matches to seven splendid ones.</summary>
    public int PointsADay => 400 + (int)(Talent * 5600);

    /// <summary>The points of one kind of match on a day; some rest now and then.</summary>
    public int PointsOf(string kind, int day)
    {
        var luck = new Random(HashCode(Id, day, kind));
        return luck.NextDouble() < 0.3 ? 0 : (int)(PointsADay * luck.NextDouble() * 0.6);
    }

    public int SeasonPoints(double daysOfSeason) => (int)(PointsADay * 0.85 * daysOfSeason);

    public int Best => Math.Max(Levels.Points[Soldier], SeasonPoints(28));

    // The framework's own hash differs from run to run.
    private static int HashCode(int id, int day, string kind) => kind.Aggregate(id * 397 ^ day, (hash, letter) => hash * 31 + letter);
}
