using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Match;

/// <summary>A window of a mass duel that shows both teams. It follows each message, as members come and go all the time.</summary>
public abstract class TeamWindow : Component
{
    protected override void FirstFrame() => Draw();
    void OnMassGameStateChangedBroadcastFixed() => Draw();

    public virtual void Draw()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        foreach (var (place, team, color) in ((string, GamePlayer, string)[])[("team1", game.p1, "red"), ("team2", game.p2, "blue")])
        {
            var panel = Node.Need<Element>(place);
            GameEngineV2Main.SetUIPlayerColor(panel, color);
            panel.Say("Name", team.name);
            panel.Say("Users", team.users.ToString());
            DrawChampion(panel.Need<SoldierStage>("Character").Soldier, team.vipskin);
        }
        if (Node.Find<TimeCoundown>("TimeCountdown") is not { } countdown) return;
        countdown.Node.SetActive(game.state == "START");
        countdown.targetTime = GameEngineV2Main.massGameStart;
    }

    static void DrawChampion(VxSoldier soldier, string skin)
    {
        if (skin == "" || soldier.vipskin == skin) return;
        soldier.isVip = true;
        soldier.DrawId(skin);
    }
}

/// <summary>The choice of a team.</summary>
public sealed class UICanvasMassgameJoinWindow : TeamWindow
{
    void MassgameJoin(int team) => GameEngineV2Main.MassgameJoin(team);

    /// <summary>Who is in no team only closes the window.</summary>
    void OnLeaveClick()
    {
        if (GameEngineV2Main.massGameData is { index: not 0 }) UICanvas.instance!.OnLeaveClick();
        else UICanvas.instance!.CloseJoinWindow();
    }
}

/// <summary>Tells which team the player is in.</summary>
public sealed class UICanvasMassgameJoinedWindow : TeamWindow
{
    public void ShowTeam(int index)
    {
        Node.Show("team1/joined", index == 1);
        Node.Show("team2/joined", index == 2);
    }
}

/// <summary>What the host shows to his audience while people join; he begins when he likes.</summary>
public sealed class UICanvasMassgameHostStart : TeamWindow
{
    public override void Draw()
    {
        base.Draw();
        Node.Show("HostStartBtn", GameEngineV2Main.gameData is { state: "START" });
    }

    void OnMassgameStartBtnClick() => ConnectionManager.SendMassGameStart();
}
