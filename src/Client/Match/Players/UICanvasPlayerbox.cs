namespace Vexillora.Client.Match;

/// <summary>Panels of all players at the lower edge of the match screen.</summary>
public sealed class UICanvasPlayerbox : Component
{
    /// <summary>User ids below this stand for bots without an account, which have no statistics.</summary>
    const int FirstHuman = 100;

    /// <summary>Seconds for moving a panel up or down.</summary>
    const float Speed = .2f;
    /// <summary>Seconds for which a speech bubble is shown.</summary>
    const float BubbleTime = 3;

    /// <summary>
    /// Distance by which a player's panel moves up to show his statistics. In coop matches the distance is smaller, because fewer statistics are
    /// shown.
    /// </summary>
    const float Rise = 119, RiseInCoop = 89;

    /// <summary>Whether the bubbles with predefined sentences are switched off, because the results page has its own chat.</summary>
    public static bool predefDisabledByChat;

    public Element shortPanel = null!, longPanel = null!, coopPanel = null!, duelPanel = null!, massDuelPanel = null!, closePanel = null!;

    /// <summary>The group of panels that is shown, which depends on the rules of the match.</summary>
    public Element? act;

    static GameState Game => GameEngineV2Main.gameData!;

    IEnumerable<UICanvasPlayerBoxPlayerRow> AllRows => Node.GetAll<UICanvasPlayerBoxPlayerRow>();
    /// <summary>The players' panels in the group that is shown now.</summary>
    IEnumerable<UICanvasPlayerBoxPlayerRow> Rows => act?.GetAll<UICanvasPlayerBoxPlayerRow>() ?? [];

    protected override void Created()
    {
        predefDisabledByChat = false;
        MutedPlayers.Clear();
        foreach (var panel in (Element[])[shortPanel, longPanel, coopPanel, duelPanel, massDuelPanel, closePanel]) panel.SetActive(false);
    }

    /// <summary>Updates the players' panels after the server has sent a new state of the match.</summary>
    public void DrawGameSateChange()
    {
        if (GameEngineV2Main.gameData is null) return;
        var panel = Game.gamerule switch
        {
            "short" => shortPanel,
            "long" => longPanel,
            "coop" => coopPanel,
            "duel" => duelPanel,
            "duel_massgame" => massDuelPanel,
            _ => null,
        };
        if (panel is null) return;
        if (Game.IsQuestion || Game.state == "END") CloseAllPanel(); // open statistics would cover the question or the results
        if (act != panel) act?.SetActive(false);
        act = panel;
        act.SetActive(true);
        foreach (var player in Game.Seats) Row(SlotOf(player))?.Draw(player);
        if (Game.gamerule == "coop") DrawCoopScores();
        SetMuteButtons();
    }

    /// <summary>Returns the number of the panel that shows this player, from 1 on the left.</summary>
    static int SlotOf(GamePlayer player)
    {
        if (Game.gamerule != "coop") return player.pid;
        // The dark lord always has the third panel, even if the local player plays him.
        return player.gpId == 3 ? 3 : Math.Min(player.pid, 2);
    }

    UICanvasPlayerBoxPlayerRow? Row(int slot) => Rows.FirstOrDefault(row => row.Node.Name == "p" + slot);

    /// <summary>Shows the two scores of a coop match: the sum of both partners, and that of their opponent, the dark lord.</summary>
    void DrawCoopScores()
    {
        var players = act!.Need<Element>("point_PLAYERS");
        var lord = act.Need<Element>("point_DARK LORD");
        players.SetText("Point", CoopUtil.FormatNumbers(Game.p1.points + Game.p2.points));
        lord.SetText("Point", CoopUtil.FormatNumbers(Game.p3?.points ?? 0));
        foreach (var player in Game.Seats)
        {
            var mark = player.gpId == 3 ? lord.Find("Color") : players.Find("Color" + Math.Min(player.pid, 2));
            GameEngineV2Main.SetUIPlayerColor(mark, player.color);
        }
    }

    /// <summary>Moves a player's panel up to show his statistics, or back down if they are already shown.</summary>
    public void OpenPlayerColumn(UICanvasPlayerBoxPlayerRow row)
    {
        if (Game.gamerule == "duel_massgame" || GameEngineV2Main.is_tournament || row.userid < FirstHuman) return;
        if (row.state == "open")
        {
            ClosePlayerColumn(row);
            return;
        }
        row.state = "open";
        row.Slide(Game.gamerule == "coop" ? RiseInCoop : Rise, Speed);
        closePanel.SetActive(true);
    }

    /// <summary>Moves a player's panel back down, which hides his statistics.</summary>
    public void ClosePlayerColumn(UICanvasPlayerBoxPlayerRow row)
    {
        row.state = "closed";
        row.Slide(0, Speed).Then(CheckAllPanelsClosed);
    }

    /// <summary>If no panel is open any more, disables the layer behind the panels that closes them at a click.</summary>
    void CheckAllPanelsClosed()
    {
        if (AllRows.All(row => row.state == "closed")) closePanel.SetActive(false);
    }

    public void CloseAllPanel()
    {
        foreach (var row in AllRows.Where(row => row.state == "open")) ClosePlayerColumn(row);
        closePanel.SetActive(false);
    }

    /// <summary>
    /// Updates the two buttons in each player's panel. The local player's buttons open his emotes and predefined sentences; the others mute the
    /// player to whom the panel belongs.
    /// </summary>
    public void SetMuteButtons()
    {
        var isMassGame = Game.gamerule == "duel_massgame";
        foreach (var row in Rows)
        {
            var isOwn = row.gpId == GameEngineV2Main.myPlayer?.gpId && !isMassGame;
            var isLord = Game.gamerule == "coop" && row.gpId == 3;
            row.DrawMuteButtons(isOwn, hasButtons: !isMassGame && !isLord, canTalk: !Game.IsQuestion || Game.state == "END");
        }
    }

    public void OnEmotesMuteClick(Button button) => OnTalkClick(button, MutedPlayers.Emotes, "EmotePanel");
    public void OnPredefMsgMuteClick(Button button) => OnTalkClick(button, MutedPlayers.Messages, "PredefPanel");

    /// <summary>
    /// Handles a click on a button in a player's panel: opens a list of messages to send if it is the local player's own panel, otherwise mutes or
    /// unmutes the other player.
    /// </summary>
    /// <param name="mutes">Seat numbers of the players whom this button has muted.</param>
    /// <param name="panel">List that the button opens: "EmotePanel" for emotes, or "PredefPanel" for predefined sentences.</param>
    void OnTalkClick(Button button, HashSet<int> mutes, string panel)
    {
        var row = button.Node.FindAbove<UICanvasPlayerBoxPlayerRow>()!;
        if (row.gpId == GameEngineV2Main.myPlayer?.gpId) UICanvas.ShowPredefOrEmotePanels(panel);
        else if (!mutes.Remove(row.gpId)) mutes.Add(row.gpId);
        SetMuteButtons();
    }

    /// <summary>Shows a predefined sentence in a bubble above the player who has sent it.</summary>
    public void DrawMessageDataChange()
    {
        if (GameEngineV2Main.messageData is not { } message || predefDisabledByChat || !message.IsSentence) return;
        if (GameEngineV2Main.GetPlayerFromUserId(message.from) is not { } speaker || MutedPlayers.Messages.Contains(speaker.gpId)) return;
        Rows.FirstOrDefault(row => row.gpId == speaker.gpId)?.Speak(Lang.Get(message.message), BubbleTime);
    }
}

/// <summary>Players whose emotes or messages the local player has muted in this match, by their seat numbers.</summary>
public static class MutedPlayers
{
    /// <summary>Seat numbers of the players whose emotes are muted, and of those whose messages are muted.</summary>
    public static readonly HashSet<int> Emotes = [], Messages = [];

    public static void Clear()
    {
        Emotes.Clear();
        Messages.Clear();
    }
}
