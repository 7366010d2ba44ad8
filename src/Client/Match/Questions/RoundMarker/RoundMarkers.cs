namespace Vexillora.Client.Match;

// Variants of the bar that shows the rounds, one for each kind of rules.

/// <summary>Shows the rounds of a short match with three players.</summary>
public sealed class UICanvasRoundMarkerShort : UICanvasRoundMarkerBase
{
    public override void DrawAreas() => Draw("AREAS", PickColors, 3 * (Game.round - 1), 3, needed: 2);
}

/// <summary>Shows the rounds of a long match with three players.</summary>
public sealed class UICanvasRoundMarkerLong : UICanvasRoundMarkerBase
{
    protected override string[] Stages => ["BASES", "AREAS", "REST", "WAR", "END"];

    /// <summary>Shows the players' colours in the order in which they choose places for their castles.</summary>
    public override void DrawBases(int pid) => Draw("BASES", TurnColors.Take(PlayerCount));

    public override void DrawAreas() => Draw("AREAS", TurnColors, 3 * (Game.round - 1), 3, needed: 2);

    /// <summary>
    /// Shows a dot for each area that is distributed in the stage "REST" (the last free land): in its winner's colour, or blank if it is still free.
    /// </summary>
    public override void DrawRest()
    {
        // The winner of the current question has his dot already, before he gets his area.
        var left = GetEmptyAreasCount() - (Game.phase is "GQEVALUATE" or "SELECTION" ? 1 : 0);
        Draw("REST", TurnColors.Concat(Enumerable.Repeat("none", Math.Max(0, left))));
    }
}

/// <summary>Shows the rounds of a coop match, in which two partners play against the dark lord.</summary>
public sealed class UICanvasRoundMarkerCoop : UICanvasRoundMarkerBase
{
    /// <summary>Shows who chooses an area in each turn, and marks the current turn.</summary>
    public override void DrawAreas() => Draw("AREAS", TurnColors, Game.round - 1);
}

/// <summary>Shows the rounds of a duel, a match of two players.</summary>
public class UICanvasRoundMarkerDuel : UICanvasRoundMarkerBase
{
    /// <summary>How many areas the players choose in each round while free land is distributed. The key is the number of areas on the map.</summary>
    static readonly Dictionary<int, int[]> picksOfRounds = new() { [15] = [5, 5, 3], [18] = [5, 5, 6], [19] = [7, 5, 5] };

    protected override int PlayerCount => 2;

    public override void DrawAreas()
    {
        var rounds = picksOfRounds.GetValueOrDefault(Game.areas.Length / 2, []);
        if (Game.round >= 1 && Game.round <= rounds.Length) Draw("AREAS", PickColors, rounds.Take(Game.round - 1).Sum(), rounds[Game.round - 1]);
        else Draw("AREAS", PickColors);
    }

    public override void DrawWar() => Draw("WAR", TurnColors, 2 * (Game.round - 1), 2, needed: 2);
}

/// <summary>Shows the rounds of a mass duel, a match of two teams that vote.</summary>
public sealed class UICanvasRoundMarkerMassDuel : UICanvasRoundMarkerDuel;
