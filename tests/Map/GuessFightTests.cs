using System.Numerics;
using Vexillora.Client.Map.Battlegrounds;
using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Tests.Map;

/// <summary>Tests the archers that are shown behind questions whose answer is a number.</summary>
public sealed class GuessFightTests : FightTest
{
    [Fact]
    public void Better_guesses_hit_closer_to_the_middle_of_the_target()
    {
        var target = Add(ArcheryTarget.Make()).Get<ArcheryTarget>()!;
        Advance(.1);
        var middle = target.GetTarget(100, "anywhere");
        foreach (var (side, way) in new[] { ("left", -1), ("middle", 0), ("right", 1) })
        {
            var before = -1f;
            foreach (var (best, least) in new[] { (140, 100), (99, 75), (74, 50), (49, 25), (24, 1), (0, -1) })
            {
                var hits = Enumerable.Range(0, 40).Select(i => target.GetTarget(i % 2 == 0 ? best : least, side) - middle).ToList();
                Assert.True(hits.Min(hit => hit.Length()) > before, $"{best} on the {side} is nearer than what is better");
                Assert.All(hits, hit => Assert.True(way == 0 ? hit.Y <= 0 : hit.X * way > 0 || best == 140, $"{best} hits the wrong side"));
                before = hits.Max(hit => hit.Length());
            }
            Assert.InRange(before, 0, ArcheryTarget.Radius);
        }
    }

    [Fact]
    public void An_arrow_flies_slowly_until_all_players_have_guessed()
    {
        (Game.state, Game.phase, Game.actionPlayersNum) = ("AREAS", "GQANSWER", 3);
        var area = OpenBattleground<GQArea>("gqAreas3");
        var me = area.p1_soldier!;
        Assert.Equal((Me, "Standing Aim Idle 01", Weapons.Bow), (me.userid, me.currentAnimnation, me.currentInstance!.Armed));

        Guess(area, Me);
        var tip = (Node3D)me.arrow!.Node;
        var from = tip.WorldPosition;
        Advance(1);
        Assert.InRange(Vector3.Distance(from, tip.WorldPosition), .2f, .3f);
        Assert.Equal((.5f, true), (me.currentInstance.Animator.Speed, me.arrow.fired));

        (Game.phase, Game.question.good, Game.question.p1ans, Game.question.p2ans, Game.question.p3ans) = ("GQEVALUATE", 1000, 1010, 1000, -1);
        (Game.p1.accuracy, Game.p2.accuracy, Game.p3!.accuracy) = (80, 100, 55);
        area.Draw();
        Advance(2);
        Assert.All(new[] { area.p1_soldier, area.p2_soldier, area.p3_soldier }, soldier => Assert.False(soldier!.arrow!.fired));
        var middle = area.Node.Find("ArcheryTargetOrigo") as Node3D;
        float Off(VxSoldier? soldier) => Vector3.Distance(((Node3D)soldier!.arrow!.Node).WorldPosition, middle!.WorldPosition) / ArcheryTarget.Radius;
        Assert.InRange(Off(area.p1_soldier), 0, .125f);      // the local player (p2 in the match, but always the first soldier) has guessed right
        Assert.InRange(Off(area.p2_soldier), .125f, .27f);
        Assert.InRange(Off(area.p3_soldier), .80f, 1);        // no guess at all
        Assert.Equal((true, false), (area.p1_soldier!.arrow!.labelLeft.ActiveSelf, area.p1_soldier.arrow.labelRight.ActiveSelf));
        Assert.True(area.p2_soldier!.arrow!.labelRight.ActiveSelf);
        Assert.False(area.p3_soldier!.arrow!.labelLeft.ActiveSelf || area.p3_soldier.arrow.labelRight.ActiveSelf);
        Advance(12);
        Assert.NotNull(area.Node.Find("arrow")); // the time until it disappears restarts with the result
        Advance(4);
        Assert.Null(area.Node.Find("arrow"));

        // After a slow frame, the next question may open while the arrows are still flying.
        area.Draw();
        Advance(.1);
        Game.phase = "GQANSWER";
        area.Draw();
        Advance(.1);
        Assert.Null(area.Node.Find("arrow"));
        Guess(area, Me);
        area.Draw();
        Advance(.1);
        Assert.NotNull(area.Node.Find("arrow"));
    }

    [Theory]
    [InlineData(1, 2), InlineData(2, 1), InlineData(0, 0)]
    public void In_the_war_the_better_guess_hits_the_opponent(int attackers, int defenders)
    {
        Game.phase = "GQANSWER";
        var area = OpenBattleground<GQArea>("gqWar2");
        var (me, attacker) = (area.p1_soldier!, area.p2_soldier!);
        Guess(area, 2002);
        Assert.NotNull(attacker.arrow);
        var places = Places();

        (Game.phase, Game.p1.order, Game.p2.order) = ("GQEVALUATE", attackers, defenders);
        area.Draw();
        Advance(.7);
        if (attackers + defenders == 0)
        {
            Assert.Equal(("standing turn 90 right", "standing turn 90 right"), (me.currentAnimnation, attacker.currentAnimnation));
            return;
        }
        var (winner, loser) = attackers == 1 ? (attacker, me) : (me, attacker);
        Assert.Equal("Victory_archer", winner.currentAnimnation);
        Assert.Contains(loser.currentAnimnation, loser.deathAnimations);
        Assert.Null(area.Node.Find("arrow"));

        // After a slow frame, the next question may open while the loser is still falling.
        Game.phase = "GQANSWER";
        area.Draw();
        Advance(1);
        Assert.Equal((places, "Standing Aim Idle 01"), (Places(), loser.currentAnimnation));

        (Vector3, Vector3) Places() => (((Node3D)me.Node).Position, ((Node3D)attacker.Node).Position);
    }

    [Fact]
    public void The_archer_of_a_team_turns_without_shooting_when_a_member_guesses()
    {
        (Game.gamerule, Game.state, Game.phase) = ("duel_massgame", "AREAS", "GQANSWER");
        var area = OpenBattleground<GQArea>("gqAreas2");
        Assert.Equal("archer_idle_1", area.p1_soldier!.currentAnimnation);
        Guess(area, Me);
        Assert.Equal("standing turn 90 right", area.p1_soldier.currentAnimnation);
        Assert.Null(area.p1_soldier.arrow);
    }

    [Fact]
    public void After_a_reconnect_the_result_is_shown_only_until_the_next_phase()
    {
        (Game.state, Game.phase, Game.actionPlayersNum) = ("AREAS", "GQANSWER", 3);
        var area = OpenBattleground<GQArea>("gqAreas3");
        var camera = area.Camera = Add(new Camera3D());
        area.Draw();
        var waits = camera.Position;
        Main.reconnectToGame = true;
        Game.phase = "GQEVALUATE";
        area.Draw();
        Advance(.9);
        Assert.Equal(waits, camera.Position);
        Advance(.2);
        Assert.NotEqual(waits, camera.Position);

        area.Draw();
        Advance(.5);
        Game.phase = "GQREAD";
        area.Draw();
        Advance(1);
        Main.reconnectToGame = false;
        Assert.Equal(waits, camera.Position);
    }

    static void Guess(GQArea area, int userid)
    {
        GameEngineV2Main.infoData = new Info { type = "info", info = "action", action = "guess", userid = userid, value = -1 };
        area.DrawInfoChange();
    }
}
