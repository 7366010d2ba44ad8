namespace Vexillora.Server.Matches;

/// <summary>
/// Forces rare events to occur in a match, for tests. A script is a text of words with "/" between them: "WAR/RUIN" starts with the war, on a
/// map with ruins.
/// </summary>
public sealed class Script(string text)
{
    static readonly string[] States = ["BASES", "AREAS", "REST", "WAR", "DRAW"];
    readonly HashSet<string> words = [.. text.ToUpperInvariant().Split('/', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)];

    /// <summary>Whether this part of the match is skipped, because the script starts the match with a later one.</summary>
    public bool Skips(string state) => States.Any(word => words.Contains(word) && Array.IndexOf(States, word) > Array.IndexOf(States, state));

    /// <summary>Strength of all bots: "EASY" makes them always wrong, "HARD" always right. Null if the script contains neither word.</summary>
    public BotLevel? Bots =>
        words.Contains("EASY") ? new BotLevel(Knows: 0, GuessError: 20, Soldier: 1)
        : words.Contains("HARD") ? new BotLevel(Knows: 1, GuessError: 0, Soldier: 25)
        : null;

    /// <summary>Name of the gift that lies on the map, such as "EASTER"; null if the script names none.</summary>
    public string? Gift => Holidays.Gifts.FirstOrDefault(words.Contains);

    /// <summary>Whether the bots look like VIPs (paying players), with special outfits. Set by the word "VIP".</summary>
    public bool HasVips => words.Contains("VIP");

    /// <summary>Whether a 2D image is shown instead of the 3D map. Set by the word "PICTURE".</summary>
    public bool HasPicture => words.Contains("PICTURE");

    /// <summary>
    /// Whether players are told that a bot has left the match, although it plays on. This happens in the second round of attacks, and is set by the
    /// word "LEAVE".
    /// </summary>
    public bool HasLeavingBot => words.Contains("LEAVE");

    /// <summary>
    /// Number of areas that a test's script leaves free: 3 if the match starts with the stage "REST", which distributes the last areas, otherwise 0.
    /// </summary>
    public int FreeAreas => words.Contains("REST") ? 3 : 0;

    /// <summary>
    /// Changes the map before the players attack each other. "RUIN" and "FORTRESS" give each player such an area; "TOWERS" leaves each castle only
    /// one tower.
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

    /// <summary>Makes everybody's points equal, because a script that starts with "DRAW" needs a tie-break.</summary>
    public static void MakeEqual(IReadOnlyList<Seat> seats, Func<Seat, int> points)
    {
        var maximum = seats.Max(points);
        foreach (var seat in seats) seat.AttacksRepelled += (maximum - points(seat)) / Rules.AttackRepelled;
    }
}
