using Vexillora.Client.Map;
using Vexillora.Client.Map.Battlegrounds;
using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Tests.Map;

/// <summary>Tests the 3D fights behind questions with four answers.</summary>
public sealed class ChoiceFightTests : FightTest
{
    void Evaluate(MCQArea area, int first, int second, int third = 0)
    {
        (Game.phase, Game.question.p1ans, Game.question.p2ans, Game.question.p3ans) = ("MCQEVALUATE", first, second, third);
        area.Draw();
    }

    static string Now(VxSoldier? soldier) => soldier!.currentAnimnation;

    [Fact]
    public void The_defender_stands_on_the_left_and_every_result_has_its_fight()
    {
        var area = OpenBattleground<MCQArea>("mcqWar2");
        var (me, attacker) = (area.p1_soldier!, area.p2_soldier!);
        Assert.Equal((Me, 2002), (me.userid, attacker.userid));
        Assert.Equal(("sword and shield idle (4)", 1), (Now(me), me.state));

        Evaluate(area, first: 3, second: 1);
        Assert.Contains(Now(attacker), attacker.attackSwordAndShieldAnimations);
        Advance(.45);
        Assert.Equal("sword and shield idle (4)", Now(me));
        Advance(.1);
        Assert.Equal("sword and shield death", Now(me));
        Advance(1.5);
        Assert.Contains(Now(attacker), (string[])["sword and shield power up", "Victory", "Victory idle", "pointing"]);

        Again();
        Evaluate(area, first: 1, second: 3);
        Assert.Equal("sword and shield block", Now(me));
        Advance(1.1);
        Assert.Equal(("sword and shield idle (4)", "Angry"), (Now(me), Now(attacker)));

        Again();
        Evaluate(area, first: 3, second: 3);
        Advance(.5);
        Assert.Equal(("sword and shield slash", .5f), (Now(me), me.currentInstance!.Animator.Speed));
        Advance(1.4);
        Assert.Equal(("Clapping", "Clapping", 1), (Now(me), Now(attacker), me.currentInstance.Animator.Speed));

        Again();
        Evaluate(area, first: 1, second: 2);
        Assert.Equal(["Annoyed Head Shake", "Defeated"], new[] { Now(me), Now(attacker) }.Order());

        // After a slow frame, the next question may appear before the sword has hit. Then nobody falls.
        Again();
        Evaluate(area, first: 3, second: 1);
        Advance(.3);
        Again();
        Advance(1);
        Assert.Equal("sword and shield idle (4)", Now(me));

        void Again()
        {
            Game.phase = "MCQANSWER";
            area.Draw();
            Advance(.2);
        }
    }

    [Fact]
    public void A_partners_fight_is_shown_once_for_each_question()
    {
        (Game.gamerule, Game.p3!.color) = ("coop", "black");
        var area = OpenBattleground<MCQArea>("mcqCoop");
        var camera = area.Camera = Add(new Camera3D());
        area.Draw();
        var waits = camera.Position;
        Assert.Equal("skeleton-1", area.skeleton1!.currentInstance!.Name);
        GameEngineV2Main.infoData = new Info { type = "info", info = "action", action = "answer", userid = 2002, good = 3, value = 3 };
        area.DrawInfoChange();
        Assert.Contains(Now(area.p2_soldier), area.p2_soldier!.attackSwordAndShieldAnimations);
        Assert.Equal("sword and shield idle (4)", Now(area.p1_soldier));
        Advance(.6);
        Assert.Equal("sword and shield death", Now(area.skeleton2));
        Advance(2);
        Assert.True(PartnersX() < -3); // the question covers the middle, so he fights beside it

        Evaluate(area, first: 3, second: 1);
        Assert.Equal(("sword and shield death", "sword and shield slash"), (Now(area.skeleton2), Now(area.skeleton1)));
        Advance(.6);
        Assert.Contains(Now(area.p1_soldier), area.p1_soldier!.deathAnimations);
        Advance(1.5);
        Assert.Equal("Victory", Now(area.p3_soldier));
        Assert.True(PartnersX() > 0);

        Game.phase = "MCQANSWER";
        area.Draw();
        area.DrawInfoChange();
        Assert.Contains(Now(area.p2_soldier), area.p2_soldier.attackSwordAndShieldAnimations);
        Advance(3);

        // The camera shows the whole fight as soon as the local player has answered, too, because the question no longer covers it.
        Assert.Equal(waits, camera.Position);
        GameEngineV2Main.infoData.userid = Me;
        area.DrawInfoChange();
        Advance(.5);
        Assert.NotEqual(waits, camera.Position);

        float PartnersX() => ((Node3D)area.p2_soldier!.Node).Position.X;
    }

    [Fact]
    public void In_a_question_about_free_land_soldiers_carry_flags_and_empty_seats_are_hidden()
    {
        (Game.gamerule, Game.state, Game.actionPlayersNum, Game.attacker, Game.defender) = ("long", "AREAS", 3, null, null);
        Game.p3!.userid = 0;
        var area = OpenBattleground<MCQArea>("mcqAreas3Long");
        Assert.Equal((3, Weapons.Flag, false), (area.p1_soldier!.type, area.p1_soldier.currentInstance!.Armed, area.p3_soldier!.Node.ActiveSelf));
        Evaluate(area, first: 3, second: 1);
        Assert.Contains(Now(area.p1_soldier), (string[])["Annoyed Head Shake", "Defeated"]);
        Advance(1);
    }

    [Fact]
    public void A_player_who_builds_a_tower_has_no_opponent()
    {
        var area = OpenBattleground<MCQArea>("mcqWar2");
        (Game.attacker, Game.defender, Game.actionPlayersNum) = (Game.p2, Game.p2, 1);
        area.Draw();
        Assert.Equal((Me, true, false), (area.p1_soldier!.userid, area.p1_soldier.Node.ActiveSelf, area.p2_soldier!.Node.ActiveSelf));
        Evaluate(area, first: 1, second: 3);
        Assert.Contains(Now(area.p1_soldier), (string[])["sword and shield power up", "Victory", "Victory idle", "pointing"]);
        Advance(1);
    }

    [Fact]
    public void The_background_shows_what_the_fight_is_about()
    {
        var style = OpenBattleground<MCQArea>("mcqWar2").battlegroundStyle;
        Expect(new(), "points0", "Points0");
        Expect(new() { value = 300 }, "points300", "Points300");
        Game.state = "AREAS"; // for free land, the points that it will bring are shown
        Expect(new(), "points200", "Points200");
        Game.state = "WAR";
        Expect(new() { value = 1000, is_ruin = true }, "ruin", "Ruin");
        foreach (var (level, rank) in new[] { (0, "bronze"), (3, "bronze"), (4, "silver"), (7, "gold"), (10, "league"), (14, "legend"), (22, "legend"), (23, "light1"), (24, "light2"), (25, "light3"), (100, "bronze") })
            Expect(Castle(level), $"{rank}Tower2", "Castle");
        var own = Castle(5);
        own.ownerData!.attacker = own.ownerData.defender = true;
        Expect(own, "silverTower2", "Castle", "BuildSprite");
        (Game.gamerule, own.owner) = ("coop", 3);
        Expect(own, "snTower2", "Castle", "BuildSprite");

        static MapAreaData Castle(int level) => new() { value = 1000, is_base = true, towers = 2, owner = 1, ownerData = new GamePlayer { userid = 5, soldier = level, color = "red" } };

        void Expect(MapAreaData stake, string picture, params string[] shown)
        {
            style.Draw(stake);
            string[] always = ["BackgroundSprite"];
            Assert.Equal(picture, style.StakePicture);
            Assert.Equal(always.Concat(shown).Order(), style.actStyleGo!.Children.Where(child => child.ActiveSelf && child.Name is not "Static").Select(child => child.Name).Order());
        }
    }
}
