using Vexillora.Client.Map;
using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Tests.Map;

/// <summary>Tests the soldier that represents a player in a match.</summary>
public sealed class SeatTests : SceneTest
{
    readonly VxSoldier soldier;
    readonly GamePlayer seat = new() { userid = 2002, soldier = 12, sex = 2, color = "green", gpId = 2 };

    public SeatTests()
    {
        soldier = Add(new Node3D("VxSoldier")).Add<VxSoldier>();
        (GameEngineV2Main.is_tournament, GameEngineV2Main.myPlayer) = (false, null);
        GameEngineV2Main.gameData = new GameState { gamerule = "short", state = "WAR", phase = "MCQREAD" };
    }

    public override void Dispose()
    {
        GameEngineV2Main.is_tournament = false;
        GameEngineV2Main.gameData = null;
        base.Dispose();
    }

    [Fact]
    public void The_soldier_is_hidden_while_its_seat_is_empty()
    {
        Area3D.DrawSoldier(new GamePlayer(), soldier, 1, 1, 1);
        Assert.False(soldier.Node.ActiveSelf);
        Area3D.DrawSoldier(seat, soldier, 1, 1, 1);
        Assert.Equal((true, "level-12-f", "green", 1), (soldier.Node.ActiveSelf, soldier.currentInstance!.Name, soldier.color, soldier.state));
        seat.soldier = 13; // the same player's soldier keeps his look
        Area3D.DrawSoldier(seat, soldier, 0, 2, 1);
        Assert.Equal(("level-12-f", "none", 2), (soldier.currentInstance!.Name, soldier.color, soldier.type));
    }

    [Fact]
    public void A_player_who_replaces_one_that_has_left_is_visible()
    {
        Area3D.DrawSoldier(seat, soldier, 1, 1, 1);
        soldier.DrawLeaveGame();
        Advance(2);
        Area3D.DrawSoldier(seat, soldier, 1, 1, 1);
        Assert.False(soldier.currentInstance!.ActiveSelf);
        seat.userid = 92; // another player who looks the same
        Area3D.DrawSoldier(seat, soldier, 1, 1, 1);
        Assert.True(soldier.currentInstance.ActiveSelf);
    }

    [Fact]
    public void A_player_who_has_left_a_tournament_match_doesnt_reappear_in_its_results()
    {
        GameEngineV2Main.is_tournament = true;
        Area3D.DrawSoldier(seat, soldier, 1, 1, 1);
        soldier.DrawLeaveGame();
        Advance(2);
        (GameEngineV2Main.gameData!.state, GameEngineV2Main.gameData.phase) = ("END", "RESULTS");
        Area3D.DrawSoldier(seat, soldier, 1, 1, 1);
        Advance(.6);
        Assert.False(soldier.currentInstance!.ActiveSelf);
    }

    [Fact]
    public void In_a_tournament_opponents_are_disguised_until_the_results()
    {
        GameEngineV2Main.is_tournament = true;
        Area3D.DrawSoldier(seat, soldier, 1, 1, 1);
        Assert.Equal("sorceress", soldier.currentInstance!.Name);
        (GameEngineV2Main.gameData!.state, GameEngineV2Main.gameData.phase) = ("END", "RESULTS");
        Area3D.DrawSoldier(seat, soldier, 1, 1, 1);
        Assert.Equal("sorceress", soldier.currentInstance!.Name);
        soldier.CrossFadeAnimation("Silly dancing"); // on the podium
        Advance(.6);
        Assert.Equal(("level-12-f", "Silly dancing"), (soldier.currentInstance!.Name, soldier.currentInstance.Animator.ClipName));
    }
}
