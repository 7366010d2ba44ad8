using System.Text.Json.Nodes;

namespace Vexillora.Matches.Tests;

/// <summary>Simulates a player's client, which keeps the state of his match and makes his moves.</summary>
sealed class Guest(MatchSimulator simulator, int id)
{
    public int Id => id;
    public JsonObject MatchState => simulator.GetMatchState(id);
    public JsonObject Game => MatchState["game"] as JsonObject ?? MatchState;
    public string Phase => Game["phase"]!.ToString();
    public string State => Game["state"]!.ToString();
    public JsonObject Question => Game["question"]!.AsObject();
    public string Seat => new[] { "p1", "p2", "p3" }.First(seat => (int)Game[seat]!["userid"]! == id);
    public JsonObject Me => Game[Seat]!.AsObject();
    public bool IsMoveAwaited => (bool)Me["action"]!;

    public IReadOnlyList<int> Available => [.. Enumerable.Range(1, 31).Where(area => ((int)Game["available"]! >> (area - 1) & 1) == 1)];

    /// <summary>Decodes the byte that describes an area: its owner, whether it has a castle, its towers and its value.</summary>
    public (int Owner, bool IsCastle, int Towers, int Value) GetArea(int area)
    {
        var code = Convert.ToInt32(Game["areas"]!.ToString().Substring(2 * area - 2, 2), 16);
        return (code >> 6, (code >> 5 & 1) == 1, code >> 3 & 3, (code & 7) switch { 1 => 1000, 2 => 400, 3 => 200, 4 => 300, _ => 0 });
    }

    public int Areas => Game["areas"]!.ToString().Length / 2;
    public int SeatNumber => Seat[1] - '0';
    public int Points(int seat) => (int)Game["p" + seat]!["points"]!;

    public void SendAction(string action, int value = 0, string message = "") => simulator.Host.Act(id, action, value, message);

    /// <summary>Returns the number of the answer with this text. The correct answer is always "right".</summary>
    public int FindAnswer(string text) => Enumerable.Range(1, 4).First(number => Question["a" + number]!.ToString() == text);

    /// <summary>Makes the move that the match waits for. "knows" and "guess" determine the answers, and "chooseArea" selects an area.</summary>
    public void MakeMove(bool knows = true, int guess = 100, Func<IReadOnlyList<int>, int>? chooseArea = null)
    {
        switch (Phase)
        {
            case "INIT": SendAction("ready"); break;
            case "TUTORIAL": SendAction("tutorial_step"); break;
            case "SELECTION" when IsMoveAwaited: SendAction("select", (chooseArea ?? (areas => areas[0]))(Available)); break;
            case "MCQANSWER" when IsMoveAwaited: SendAction("answer", FindAnswer(knows ? "right" : "wrong")); break;
            case "GQANSWER" when IsMoveAwaited: SendAction("guess", guess); break;
        }
    }
}
