using Vexillora.Client.Map.Battlegrounds;

namespace Vexillora.Client.Tests.Map;

/// <summary>Base class for tests of the 3D fights behind questions. The player in seat 1 attacks, and the local player in seat 2 defends.</summary>
public abstract class FightTest : SceneTest
{
    protected const int Me = 2001;

    protected readonly GameState Game = new()
    {
        gamerule = "short", state = "WAR", phase = "MCQANSWER", actionPlayersNum = 2,
        p1 = AddPlayer(1, 2002, "red"), p2 = AddPlayer(2, Me, "blue"), p3 = AddPlayer(3, 2003, "green"),
        question = new GameQuestion { good = 3, p1ans = 1, p2ans = 1, p3ans = 1 },
    };

    protected FightTest()
    {
        GameEngineV2Main.is_tournament = false;
        GameEngineV2Main.gameData = Game;
        (Game.attacker, Game.defender) = (Game.p1, Game.p2);
    }

    public override void Dispose()
    {
        GameEngineV2Main.gameData = null;
        base.Dispose();
    }

    static GamePlayer AddPlayer(int number, int userid, string color) => new() { gpId = number, pid = number == 2 ? 1 : number == 1 ? 2 : 3, userid = userid, color = color, soldier = 3 + number };

    /// <summary>Opens a battleground, the 3D scene behind a question, and waits until its landscape was generated on a background thread.</summary>
    protected T OpenBattleground<T>(string battleground) where T : Battleground, new()
    {
        var area = Add(new Node3D(battleground)).Add<T>();
        area.Draw();
        Assert.True(SpinWait.SpinUntil(() =>
        {
            Advance(1 / 30.0);
            return area.battlegroundStyle.IsFinished;
        }, TimeSpan.FromMinutes(1)));
        Advance(.1);
        area.Draw();
        return area;
    }
}
