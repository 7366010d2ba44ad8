namespace Vexillora.Server.Matches;

/// <summary>Makes rare events happen in a match, for tests.</summary>
/// <param name="text">Words that choose the events, such as "WAR" or "WAR/RUIN". RULES.md lists them all.</param>
public sealed class Script(string text)
{
    /// <summary>Parts of a match in their order: castles are placed, land is distributed, then the last areas; attacks; tie-break.</summary>
    static readonly string[] States = ["BASES", "AREAS", "REST", "WAR", "DRAW"];

    /// <summary>The events that the test has chosen, such as "WAR" and "RUIN".</summary>
    readonly HashSet<string> words = [.. text.ToUpperInvariant().Split('/', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)];

    /// <summary>
    /// Whether a test skips this part of the match: "BASES" (castles are placed), "AREAS" or "REST" (land is distributed), "WAR" (attacks) or "DRAW"
    /// (tie-break).
    /// </summary>
    public bool Skips(string state) => States.Any(word => words.Contains(word) && Array.IndexOf(States, word) > Array.IndexOf(States, state));

    /// <summary>
    /// Strength that a test gives all bots, so that they are always wrong ("EASY") or always right ("HARD"); null for their usual strength.
    /// </summary>
    public BotLevel? Bots =>
        words.Contains("EASY") ? new BotLevel(Knows: 0, GuessError: 20, Soldier: 1)
        : words.Contains("HARD") ? new BotLevel(Knows: 1, GuessError: 0, Soldier: 25)
        : null;

    /// <summary>Name of the gift that a test puts on the map, such as "EASTER"; null for the usual one.</summary>
    public string? Gift => Holidays.Gifts.FirstOrDefault(words.Contains);

    /// <summary>Whether a test lets all bots look like VIPs (paying players), with special outfits.</summary>
    public bool HasVips => words.Contains("VIP");

    /// <summary>Whether a test shows a 2D image instead of the 3D map.</summary>
    public bool HasPicture => words.Contains("PICTURE");

    /// <summary>Whether a test tells the players that a bot has left the match, although it plays on.</summary>
    public bool HasLeavingBot => words.Contains("LEAVE");

    /// <summary>
    /// Number of areas that belong to nobody yet when a test skips the beginning of a match: 3 if the match starts with the distribution of the last
    /// areas, otherwise 0.
    /// </summary>
    public int FreeAreas => words.Contains("REST") ? 3 : 0;

    /// <summary>
    /// Prepares the map for a test of attacks. Depending on the test's script, each player gets a ruin or a fortress, or his castle keeps only one
    /// tower.
    /// </summary>
    public void PrepareMap(Board board, IReadOnlyList<Seat> seats)
    {
        foreach (var seat in seats)
        {
            Land[] open = [.. board.AreasOf(seat.Number).Select(area => board[area]).Where(land => !land.IsCastle)];
            if (words.Contains("RUIN") && open.Length > 0) open[0].Value = Rules.Castle;
            if (words.Contains("FORTRESS") && open.Length > 0) open[^1].Towers = 1;
            if (words.Contains("TOWERS")) board.CastleOf(seat.Number)!.Towers = 1;
        }
    }

    /// <summary>Gives all players equal points, for a test of the tie-break.</summary>
    /// <param name="points">Returns a player's current points in the match.</param>
    public static void MakeEqual(IReadOnlyList<Seat> seats, Func<Seat, int> points)
    {
        var maximum = seats.Max(points);
        foreach (var seat in seats) seat.AttacksRepelled += (maximum - points(seat)) / Rules.AttackRepelled;
    }
}
