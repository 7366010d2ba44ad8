using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Match;

/// <summary>
/// Base class of windows that show both teams of a mass duel (a match of two teams that vote). They are redrawn after each message, because
/// people join and leave at any time.
/// </summary>
public abstract class TeamWindow : Component
{
    /// <summary>Draws the window, also after a profile has covered it, because it then receives no messages.</summary>
    protected override void Shown() => Draw();

    /// <summary>Redraws the window after the server has sent a new state of the match.</summary>
    void OnMassGameStateChangedBroadcastFixed() => Draw();

    public virtual void Draw()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        foreach (var (panelName, team, color) in ((string, GamePlayer, string)[])[("team1", game.p1, "red"), ("team2", game.p2, "blue")])
        {
            var panel = Node.Need<Element>(panelName);
            GameEngineV2Main.SetUIPlayerColor(panel, color);
            panel.SetText("Name", team.name);
            panel.SetText("Users", team.users.ToString());
            DrawTeamSoldier(panel.Need<SoldierStage>("Character").Soldier, team.vipskin);
        }
        if (Node.Find<TimeCoundown>("TimeCountdown") is not { } countdown) return;
        countdown.Node.SetActive(game.state == "START");
        countdown.targetTime = GameEngineV2Main.massGameStart;
    }

    /// <summary>Dresses the soldier that represents a team in the costume "skin"; an empty one changes nothing.</summary>
    static void DrawTeamSoldier(VxSoldier soldier, string skin)
    {
        if (skin == "" || soldier.vipskin == skin) return;
        soldier.isVip = true;
        soldier.DrawId(skin);
    }
}

/// <summary>Window in which the player chooses one of the two teams of a mass duel.</summary>
public sealed class UICanvasMassgameJoinWindow : TeamWindow
{
    void MassgameJoin(int team) => GameEngineV2Main.MassgameJoin(team);

    /// <summary>Asks the player whether to leave his team. For a player without a team, it only closes the window.</summary>
    void OnLeaveClick()
    {
        if (GameEngineV2Main.massGameData is { index: not 0 }) UICanvas.instance!.OnLeaveClick();
        else UICanvas.instance!.CloseJoinWindow();
    }
}

/// <summary>Window that shows which team the player has joined.</summary>
public sealed class UICanvasMassgameJoinedWindow : TeamWindow
{
    /// <summary>Marks the team that the player has joined: 1 or 2.</summary>
    public void ShowTeam(int index)
    {
        Node.Show("team1/joined", index == 1);
        Node.Show("team2/joined", index == 2);
    }
}

/// <summary>Window with both teams, which the host of a mass duel shows to his audience while people join. Its button starts the game.</summary>
public sealed class UICanvasMassgameHostStart : TeamWindow
{
    public override void Draw()
    {
        base.Draw();
        Node.Show("HostStartBtn", GameEngineV2Main.gameData is { state: "START" });
    }

    void OnMassgameStartBtnClick() => ConnectionManager.SendMassGameStart();
}
