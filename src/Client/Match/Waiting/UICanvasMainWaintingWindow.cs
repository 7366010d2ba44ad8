namespace Vexillora.Client.Match;

/// <summary>
/// Screen that is shown while the player waits for opponents. It shows the kind of match and the players, and may offer a match against bots.
/// </summary>
public sealed class UICanvasMainWaintingWindow : Component
{
    const string Nobody = "---", ProgressTween = "progressBar";

    Element gameType = null!, gameMode = null!, players2 = null!, players3 = null!, playersCoop = null!;
    /// <summary>Check marks beside the two backgrounds of the map (parchment and sea), and buttons for waiting or playing against bots.</summary>
    Element mapInfoOkDraw = null!, mapInfoOkSat = null!, chooseWaitOrBots = null!;
    Icon Hourglass = null!;
    Text Search = null!;

    protected override void Created() =>
        World.Tweens.Number(Hourglass, 0, 180, .7, angle => Hourglass.Rotation = angle).With(Ease.InOutCubic).After(1).Loop();

    void OnGameWaitInfoChangedBroadcast() => Draw();

    public void Draw()
    {
        if (GameEngineV2Main.infoData is not { } info) return;
        var digits = info.gametype.ToString();
        var rule = GameEngineV2Main.RuleOf(info.gametype) ?? "";
        var mode = digits.ElementAtOrDefault(1) switch
        {
            '4' => "tournament",
            '3' => "practice",
            '2' => "friendly",
            _ => "normal",
        };
        UICanvas.ShowChildGameObject(gameType, rule);
        UICanvas.ShowChildGameObject(gameMode, mode);

        Search.SetKey(rule == "coop" ? "WAIT_FOR_PARTNER" : "WAIT_FOR_GAME_START");
        players3.SetActive(rule is "short" or "long");
        playersCoop.SetActive(rule == "coop");
        players2.SetActive(rule is "duel" or "duel_massgame");
        foreach (var line in (Element[])[players2, players3, playersCoop])
            foreach (var position in line.Elements.Where(position => position.Name != ""))
                position.SetText("Text", NameAt(position.Name, isCoop: line == playersCoop));

        mapInfoOkSat.SetActive(GameEngineV2Main.mapDesingIndex == 0);
        mapInfoOkDraw.SetActive(GameEngineV2Main.mapDesingIndex == 1);
        DrawChoice(info);
        ShowQuests();
    }

    /// <summary>
    /// Returns the name to show at one of the positions "p1" to "p3". Only the local player and the dark lord (the opponent in coop matches)
    /// are known yet.
    /// </summary>
    static string NameAt(string position, bool isCoop)
    {
        var me = Main.myData["name"].Text;
        if (position == "p1" && me != "") return me;
        return position == "p3" && isCoop ? Lang.Get("botname_DARK0000") : Nobody;
    }

    /// <summary>Shows the player's quests at the lower edge of the screen, because the match may complete them.</summary>
    void ShowQuests()
    {
        if (QuestsV2Manager.viewer is { IsDestroyed: false }) return;
        var quests = QuestsV2Manager.CreateQuestV2QuestsView(Node);
        quests.Anchor = "bottom";
        quests.Y = -34;
        quests.Scale = .8f;
    }

    /// <summary>Shows the choice between waiting and playing against bots, with the time left for it, if the server offers bots.</summary>
    void DrawChoice(Info info)
    {
        chooseWaitOrBots.SetActive(info.robot);
        if (!info.robot) return;
        var bar = chooseWaitOrBots.Need<Bar>("TimeProgress/Bar");
        World.Tweens.Stop(ProgressTween);
        bar.Value = 1;
        World.Tweens.Number(bar, 1, 0, info.seconds, left => bar.Value = left).With(Ease.Linear).Id(ProgressTween);
    }

    /// <summary>Sends the player's choice to the server: "wait" (for opponents), "robot" (play against bots) or "leave".</summary>
    public void OnChooseClick(string id)
    {
        foreach (var choice in (string[])["Panel1", "Panel2", "Panel3"]) UICanvas.DisableBriefly(chooseWaitOrBots.Need<Element>(choice));
        switch (id)
        {
            case "wait": ConnectionManager.SendStartGame((Main.GAMETYPES)GameEngineV2Main.infoData!.gametype, "", 0, 0, ""); break;
            case "robot": ConnectionManager.SendVXRobotCommand(); break;
            case "leave": ConnectionManager.SendVXCloseWaitCommand(); break;
        }
    }
}
