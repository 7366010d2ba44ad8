using Vexillora.Client.Map.Battlegrounds;
using Vexillora.Client.Map.Soldiers;
using Vexillora.Client.Match;

namespace Vexillora.Client.Tests.Map;

/// <summary>The fights behind a question with four answers.</summary>
public sealed class ChoiceFightTests : Ground
{
    const int Me = 2001;

    readonly GameState game = new()
    {
        gamerule = "short", state = "WAR", phase = "MCQANSWER", actionPlayersNum = 2,
        p1 = Seat(1, 2002, "red"), p2 = Seat(2, Me, "blue"), p3 = Seat(3, 2003, "green"),
        question = new GameQuestion { good = 3, p1ans = 1, p2ans = 1, p3ans = 1 },
    };

    public ChoiceFightTests()
    {
        GameEngineV2Main.is_tournament = false;
        GameEngineV2Main.gameData = game;
        (game.attacker, game.defender) = (game.p1, game.p2);
    }

    static GamePlayer Seat(int number, int userid, string color) => new() { gpId = number, pid = number == 2 ? 1 : number == 1 ? 2 : 3, userid = userid, color = color, soldier = 3 + number };

    /// <summary>Shown once its landscape is finished, as in the game.</summary>
    MCQArea Open(string battleground)
    {
        var area = Add(new Node3D(battleground)).Add<MCQArea>();
        area.Draw();
        for (var patience = 0; !area.battlegroundStyle.IsFinished && patience < 3000; patience++)
        {
            Thread.Sleep(10); // shapes are made beside the main thread
            Run(1 / 30.0);
        }
        Run(.1);
        area.Draw();
        return area;
    }

    void Evaluate(MCQArea area, int first, int second, int third = 0)
    {
        (game.phase, game.question.p1ans, game.question.p2ans, game.question.p3ans) = ("MCQEVALUATE", first, second, third);
        area.Draw();
    }

    static string Now(VxSoldier? soldier) => soldier!.currentAnimnation;

    [Fact]
    public void ADefenderSeesItselfOnTheLeftAndEveryOutcomeHasItsFight()
    {
        var area = Open("mcqWar2");
        var (me, attacker) = (area.p1_soldier!, area.p2_soldier!);
        Assert.Equal((Me, 2002), (me.userid, attacker.userid));
        Assert.Equal(("sword and shield idle (4)", 1), (Now(me), me.state));

        Evaluate(area, first: 3, second: 1);
        Assert.Contains(Now(attacker), attacker.attackSwordAndShieldAnimations);
        Run(.45);
        Assert.Equal("sword and shield idle (4)", Now(me));
        Run(.1);
        Assert.Equal("sword and shield death", Now(me));
        Run(1.5);
        Assert.Contains(Now(attacker), (string[])["sword and shield power up", "Victory", "Victory idle", "pointing"]);

        Again();
        Evaluate(area, first: 1, second: 3);
        Assert.Equal("sword and shield block", Now(me));
        Run(1.1);
        Assert.Equal(("sword and shield idle (4)", "Angry"), (Now(me), Now(attacker)));

        Again();
        Evaluate(area, first: 3, second: 3);
        Run(.5);
        Assert.Equal(("sword and shield slash", .5f), (Now(me), me.currentInstance!.Animator.Speed));
        Run(1.4);
        Assert.Equal(("Clapping", "Clapping", 1), (Now(me), Now(attacker), me.currentInstance.Animator.Speed));

        Again();
        Evaluate(area, first: 1, second: 2);
        Assert.Equal(["Annoyed Head Shake", "Defeated"], new[] { Now(me), Now(attacker) }.Order());

        void Again()
        {
            game.phase = "MCQANSWER";
            area.Draw();
            Run(.2);
        }
    }

    [Fact]
    public void APartnersFightIsSeenOnceForEachQuestion()
    {
        (game.gamerule, game.p3!.color) = ("coop", "black");
        var area = Open("mcqCoop");
        Assert.Equal("skeleton-1", area.skeleton1!.currentInstance!.Name);
        GameEngineV2Main.infoData = new Info { type = "info", info = "action", action = "answer", userid = 2002, good = 3, value = 3 };
        area.DrawInfoChange();
        Assert.Contains(Now(area.p2_soldier), area.p2_soldier!.attackSwordAndShieldAnimations);
        Assert.Equal("sword and shield idle (4)", Now(area.p1_soldier));
        Run(.6);
        Assert.Equal("sword and shield death", Now(area.skeleton2));
        Run(2);

        Evaluate(area, first: 3, second: 1);
        Assert.Equal(("sword and shield death", "sword and shield slash"), (Now(area.skeleton2), Now(area.skeleton1)));
        Run(.6);
        Assert.Contains(Now(area.p1_soldier), area.p1_soldier!.deathAnimations);
        Run(1.5);
        Assert.Equal("Victory", Now(area.p3_soldier));

        game.phase = "MCQANSWER";
        area.Draw();
        area.DrawInfoChange();
        Assert.Contains(Now(area.p2_soldier), area.p2_soldier.attackSwordAndShieldAnimations);
        Run(3);
    }

    [Fact]
    public void ThreeWhoShareOutLandCarryFlagsAndAnEmptySeatStaysAway()
    {
        (game.gamerule, game.state, game.actionPlayersNum, game.attacker, game.defender) = ("long", "AREAS", 3, null, null);
        game.p3!.userid = 0;
        var area = Open("mcqAreas3Long");
        Assert.Equal((3, Weapons.Flag, false), (area.p1_soldier!.type, area.p1_soldier.currentInstance!.Armed, area.p3_soldier!.Node.ActiveSelf));
        Evaluate(area, first: 3, second: 1);
        Assert.Contains(Now(area.p1_soldier), (string[])["Annoyed Head Shake", "Defeated"]);
        Run(1);
    }
}
