namespace Vexillora.Client.Match;

// How the bar that shows the rounds differs between the rules of a match.

public sealed class UICanvasRoundMarkerShort : UICanvasRoundMarkerBase
{
    public override void DrawAreas() => Draw("AREAS", Picks, 3 * (Game.round - 1), 3, needed: 2);
}

public sealed class UICanvasRoundMarkerLong : UICanvasRoundMarkerBase
{
    protected override string[] Stages => ["BASES", "AREAS", "REST", "WAR", "END"];

    /// <summary>Shows the order in which the players choose places for their castles.</summary>
    public override void DrawBases(int pid) => Draw("BASES", Turns.Take(Seats));

    public override void DrawAreas() => Draw("AREAS", Turns, 3 * (Game.round - 1), 3, needed: 2);

    /// <summary>Shows who has won each area so far, then a blank for each free one. The area that is just being won isn't counted as free.</summary>
    public override void DrawRest()
    {
        var left = GetEmptyAreasCount() - (Game.phase is "GQEVALUATE" or "SELECTION" ? 1 : 0);
        Draw("REST", Turns.Concat(Enumerable.Repeat("none", Math.Max(0, left))));
    }
}

public sealed class UICanvasRoundMarkerCoop : UICanvasRoundMarkerBase
{
    /// <summary>Marks the current turn only, because in coop matches each turn is a round of its own.</summary>
    public override void DrawAreas() => Draw("AREAS", Turns, Game.round - 1);
}

public class UICanvasRoundMarkerDuel : UICanvasRoundMarkerBase
{
    /// <summary>Number of areas that are chosen in each round, by the number of areas on the map.</summary>
    static readonly Dictionary<int, int[]> picksOfRounds = new() { [15] = [5, 5, 3], [18] = [5, 5, 6], [19] = [7, 5, 5] };

    protected override int Seats => 2;

    public override void DrawAreas()
    {
        var rounds = picksOfRounds.GetValueOrDefault(Game.areas.Length / 2, []);
        if (Game.round >= 1 && Game.round <= rounds.Length) Draw("AREAS", Picks, rounds.Take(Game.round - 1).Sum(), rounds[Game.round - 1]);
        else Draw("AREAS", Picks);
    }

    public override void DrawWar() => Draw("WAR", Turns, 2 * (Game.round - 1), 2, needed: 2);
}

public sealed class UICanvasRoundMarkerMassDuel : UICanvasRoundMarkerDuel;
