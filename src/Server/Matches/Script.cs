namespace Vexillora.Server.Matches;

/// <summary>
/// Makes rare things happen on purpose, for developers and tests. Words joined by "/": a state begins the match there,
/// the others are told at their members. "WAR/RUIN/FORTRESS" begins with the war on a map with a ruin and fortresses.
/// </summary>
public sealed class Script(string text)
{
    static readonly string[] States = ["BASES", "AREAS", "REST", "WAR", "DRAW"];
    readonly HashSet<string> words = [.. text.ToUpperInvariant().Split('/', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)];

    /// <summary>The match begins later than with this state.</summary>
    public bool Skips(string state) => States.Any(word => words.Contains(word) && Array.IndexOf(States, word) > Array.IndexOf(States, state));

    /// <summary>"EASY": bots are always wrong. "HARD": they know everything.</summary>
    public BotLevel? Bots =>
        words.Contains("EASY") ? new BotLevel(Knows: 0, Off: 20, Soldier: 1)
        : words.Contains("HARD") ? new BotLevel(Knows: 1, Off: 0, Soldier: 25)
        : null;

    /// <summary>The name of a gift puts it on the map in any kind of match.</summary>
    public string? Gift => Feasts.Gifts.FirstOrDefault(words.Contains);

    /// <summary>"VIP": the bots are VIPs in their best clothes.</summary>
    public bool HasVips => words.Contains("VIP");

    /// <summary>"PICTURE": a picture takes the map's place.</summary>
    public bool HasPicture => words.Contains("PICTURE");

    /// <summary>"LEAVE": the last seat's bot leaves in the second round of the war.</summary>
    public bool Leaves => words.Contains("LEAVE");

    /// <summary>How much land stays free when the sharing is skipped.</summary>
    public int LeftFree => words.Contains("REST") ? 3 : 0;

    /// <summary>
    /// Before the war. "RUIN": everybody has a ruin. "FORTRESS": and a fortress. "TOWERS": castles have one tower left.
    /// </summary>
    public void Furnish(Board board, IReadOnlyList<Seat> seats)
    {
        foreach (var seat in seats)
        {
            Land[] open = [.. board.AreasOf(seat.Number).Select(area => board[area]).Where(land => !land.IsCastle)];
            if (words.Contains("RUIN") && open.Length > 0) open[0].Value = Rules.Castle;
            if (words.Contains("FORTRESS") && open.Length > 0) open[^1].Towers = 1;
            if (words.Contains("TOWERS")) board.CastleOf(seat.Number)!.Towers = 1;
        }
    }

    /// <summary>For "DRAW": as many held attacks as it takes to make all points equal.</summary>
    public static void MakeEqual(IReadOnlyList<Seat> seats, Func<Seat, int> points)
    {
        var most = seats.Max(points);
        foreach (var seat in seats) seat.Held += (most - points(seat)) / Rules.Held;
    }
}
