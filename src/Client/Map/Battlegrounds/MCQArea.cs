using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Map.Battlegrounds;

/// <summary>
/// Battleground for questions with four answers. With the result, the soldiers of two opponents fight, those of other players cheer or are disappointed,
/// and coop partners fight skeletons.
/// </summary>
public sealed partial class MCQArea : Battleground
{
    const string defaultAnimation = "sword and shield idle (4)", skeletonSkin = "SKEL0100";

    /// <summary>The undead enemies of the first and second player in coop matches; null in other matches.</summary>
    public VxSoldier? skeleton1, skeleton2;

    /// <summary>Whether the fights of the first and second coop player have been shown for this question.</summary>
    bool coopSoldier1Evaluated, coopSoldier2Evaluated;

    protected override void Created()
    {
        base.Created();
        foreach (var soldier in Soldiers) soldier.Reached += moment => EmphasiseHit(soldier, moment);
        if (Arena.Foes is not [var first, var second]) return;
        (skeleton1, skeleton2) = (AddSoldier("skeleton1", first), AddSoldier("skeleton2", second));
    }

    protected override bool ComesNext(GameState game) => IsChoiceNext(game);

    public override void Draw()
    {
        if (Game is not { } game) return;
        if (game.phase != "MCQEVALUATE") ResetPositions();
        ParseSoldiers(game);
        battlegroundStyle.Draw();
        Node.Get<Atmosphere>()!.Draw();
        if (game.phase != "MCQEVALUATE")
        {
            MoveCamera(Arena.Wait);
            return;
        }
        ShowWholeFight();
        if (game.gamerule is "short" or "long" or "duel" or "duel_massgame") DrawShortLongDuelEvaluate(game);
        if (game.gamerule != "coop") return;
        DrawCoopEvaluate(game.p1.userid, game.question.good, game.question.p1ans);
        DrawCoopEvaluate(game.p2.userid, game.question.good, game.question.p2ans);
    }

    /// <summary>Starts a coop player's fight as soon as he has answered, while his partner may still be thinking.</summary>
    public override void DrawInfoChange()
    {
        if (GameEngineV2Main.infoData is not { type: "info", info: "action", action: "answer" } info || Game is not { gamerule: "coop" }) return;
        if (info.userid == Main.myData["userid"].Int) ShowWholeFight();
        DrawCoopEvaluate(info.userid, info.good, info.value);
    }

    protected override void ParseSoldiers(GameState game)
    {
        switch (game.gamerule, game.actionPlayersNum)
        {
            case (not "coop", 1): DrawTowerBuildWithSelfAttack(game); break;
            case ("long", 3): DrawLongAreas3Player(game); break;
            case ("short" or "long" or "duel" or "duel_massgame", _): DrawShortDuelSoldiers(game); break;
            case ("coop", _): DrawCoopSoldiers(game); break;
        }
    }

    /// <summary>Shows only the soldier of a player who rebuilds a tower of his own castle, because he has no opponent.</summary>
    void DrawTowerBuildWithSelfAttack(GameState game)
    {
        DrawSoldier(game.attacker, 1, type: 1);
        DrawSoldier(null, 2, type: 1);
        PrepareFighters(game, [p1_soldier], type: 1);
    }

    /// <summary>Shows the soldiers of the attacker and the defender. The local player's soldier is on the left.</summary>
    void DrawShortDuelSoldiers(GameState game)
    {
        if (game.attacker is { userid: not 0 } || game.defender is { userid: not 0 })
        {
            var me = Main.myData["userid"].Int;
            var isDefending = game.attacker?.userid != me && game.defender?.userid == me;
            DrawSoldier(game.attacker, isDefending ? 2 : 1, type: 1);
            DrawSoldier(game.defender, isDefending ? 1 : 2, type: 1);
        }
        else
        {
            DrawSoldier(game.p1, game.p1.pid, type: 1);
            DrawSoldier(game.p2, game.p2.pid, type: 1);
        }
        PrepareFighters(game, [p1_soldier, p2_soldier], type: 1);
    }

    /// <summary>Shows the soldiers of all three players, who compete for free land in a long match.</summary>
    void DrawLongAreas3Player(GameState game)
    {
        foreach (var seat in new[] { game.p1, game.p2, game.p3 }) DrawSoldier(seat, seat?.pid ?? 3, type: 3);
        PrepareFighters(game, [p1_soldier, p2_soldier, p3_soldier], type: 3);
    }

    /// <summary>
    /// Gives soldiers their equipment, and makes them wait while players answer. "type" is 1 for sword and shield, 2 for a bow, or 3 for a flag.
    /// </summary>
    static void PrepareFighters(GameState game, VxSoldier?[] soldiers, int type)
    {
        foreach (var soldier in soldiers.OfType<VxSoldier>())
        {
            soldier.SetType(type, true);
            soldier.SetState(1);
            if (game.phase == "MCQANSWER") ChangeAnimation(soldier, defaultAnimation);
        }
    }

    /// <summary>Shows the soldiers of both coop partners, the skeletons that they fight, and their opponent, the dark lord.</summary>
    void DrawCoopSoldiers(GameState game)
    {
        foreach (var seat in game.Seats.Where(seat => seat.userid != 0)) Area3D.DrawSoldier(seat, SoldierIn(seat.pid), 1, 1, 1);
        VxSoldier[] skeletons = [.. new[] { skeleton1, skeleton2 }.OfType<VxSoldier>()];
        foreach (var skeleton in skeletons.Where(s => s.vipskin != skeletonSkin))
        {
            skeleton.isVip = true;
            skeleton.DrawId(skeletonSkin);
        }
        if (game.phase != "MCQANSWER") return;
        coopSoldier1Evaluated = coopSoldier2Evaluated = false;
        foreach (var skeleton in skeletons)
        {
            skeleton.SetType(1, true);
            skeleton.SetState(1);
            skeleton.isVip = true;
        }
        foreach (var soldier in Soldiers.Concat(skeletons)) ChangeAnimation(soldier, defaultAnimation);
    }
}
