namespace Vexillora.Client.Match;

/// <summary>Panel of one player at the lower edge of the match screen, with name, clan, points and boosters. A click opens his statistics.</summary>
public sealed class UICanvasPlayerBoxPlayerRow : Component
{
    /// <summary>
    /// Names of the text elements for the player's statistics: best and current season points, then numbers of questions with four answers (asked,
    /// answered correctly) and with a number to guess (asked, hit exactly, won).
    /// </summary>
    static readonly string[] statistics = ["season_best", "season_points", "mcq_asked", "mcq_good", "gq_asked", "gq_hit", "gq_win"];

    /// <summary>"open" while the statistics are shown, otherwise "closed".</summary>
    public string state = "closed";

    /// <summary>The player who is shown: user id, position on the screen, and seat number.</summary>
    public int userid, pid, gpId;

    /// <summary>Points that the panel shows, or to which it is counting.</summary>
    int points;

    static GameState Game => GameEngineV2Main.gameData!;

    void OnRowClick() => Node.FindAbove<UICanvasPlayerbox>()!.OpenPlayerColumn(this);

    public void Draw(GamePlayer player)
    {
        var isOther = userid != player.userid;
        (userid, pid, gpId) = (player.userid, player.pid, player.gpId);
        var face = Node.Need<Element>("Face");
        GameEngineV2Main.SetUIPlayerColor(Node, player.color);
        face.State = player.action ? "selected" : "";
        Node.SetText("Name", GameEngineV2Main.is_tournament && Game.state == "END" ? player.RealName : player.name);
        Node.SetText("ClanName", player.clanname);
        DrawPoints(player.points, isOther);
        DrawStatistics(player);
        DrawMarks(player);
        DrawClan(player);
        DrawBoosters(player);
        DrawTurn(player);
    }

    /// <summary>
    /// Shows the player's points. Unless "atOnce" is true, they are counted up or down to the new number, so that the change is noticed.
    /// </summary>
    void DrawPoints(int now, bool atOnce)
    {
        if (Node.Find<Text>("Point") is not { } text) return;
        if (atOnce || text.Value == "") text.Value = CoopUtil.FormatNumbers(now);
        else if (now != points) text.CountTo(points, now, .6, number => CoopUtil.FormatNumbers(number));
        points = now;
    }

    void DrawStatistics(GamePlayer player)
    {
        int[] values = [player.season_best, player.season_points, player.mcq_asked, player.mcq_good, player.gq_asked, player.gq_hit, player.gq_win];
        if (Game.gamerule == "coop" && player.gpId == 3)
        {
            values[2] = Game.lord_attack;
            values[3] = Game.lord_occupy;
        }
        for (var i = 0; i < statistics.Length; i++)
            if (Node.Find<Text>(statistics[i]) is { } text) text.Value = CoopUtil.FormatNumbers(values[i]);
    }

    /// <summary>
    /// Shows the icons for VIPs (paying players), friends, foes (blocked players) and members of the player's clan. In a mass duel, also shows the
    /// local player's own scores.
    /// </summary>
    void DrawMarks(GamePlayer player)
    {
        var me = Main.myData;
        var open = !GameEngineV2Main.is_tournament;
        var isClanmate = me["clanid"].Int > 0 && me["clanid"].Int == player.clanid && me["userid"].Int != player.userid;
        Node.Show("VIP", player.userid > 99 && CoopUtil.GetTimeDiff(player.vip_expire) > 0);
        Node.Show("ChampCup", !open);
        Node.Show("FriendIcon", open && FriendManager.IsMyFriend(player.userid, false, false));
        Node.Show("FoeIcon", open && FriendManager.IsMyFoe(player.userid));
        Node.Show("SameClanIcon", open && isClanmate);
        if (Node.Find<Element>("duel_massgame") is not { } ownStatistics) return;
        ownStatistics.SetActive(Game.gamerule == "duel_massgame" && player.userid == me["userid"].Int);
        ownStatistics.SetText("myName", me["name"].Text);
        if (GameEngineV2Main.massGameData is not { } mass) return;
        ownStatistics.Show("MyStats", Game.state != "START");
        ownStatistics.SetText("teamplayer", mass.teamplayer.ToString());
        ownStatistics.SetText("mastermind", mass.mastermind.ToString());
        ownStatistics.SetText("sharpshooter", mass.sharpshooter.ToString());
    }

    void DrawClan(GamePlayer player)
    {
        var isLord = Game.gamerule == "coop" && player.gpId == 3;
        var shield = Node.Need<ClanShield>("ClanShield");
        shield.Node.SetActive(!isLord);
        Node.Show("ClanShieldSN", isLord);
        shield.DrawOfClan(player.clanshield.Length >= 12 ? player.clanshield : "", player.clanbest);
        var language = Lang.langIds.ElementAtOrDefault(player.langid) ?? "";
        Node.Show("Flags", !isLord && language != "");
        if (language != "") Node.Need<Icon>("Flags").IconName = "flags/" + language;
    }

    /// <summary>
    /// Shows which booster cards for the map the player has: "build" (adds a tower) and "wings" (allows an attack on distant land). Used ones are
    /// pale.
    /// </summary>
    void DrawBoosters(GamePlayer player)
    {
        var bar = Node.Need<Element>("BoosterBar");
        var states = player.boosters.Replace("\"", "").PadRight(6, '0');
        foreach (var (name, state) in ((string, char)[])[("BUILD", states[4]), ("WINGS", states[5])])
        {
            var booster = bar.Need<Icon>(name);
            booster.SetActive(state != '0');
            booster.Fade = state == '1' ? 1 : .3f;
        }
        bar.SetActive(Game.state is "WAR" or "DRAW" && bar.Elements.Any(booster => booster.ActiveSelf));
    }

    /// <summary>Shows the remaining time in the panel of the player who is choosing an area.</summary>
    void DrawTurn(GamePlayer player)
    {
        var bar = Node.Need<Element>("MyTurn");
        bar.SetActive(false);
        bar.SetActive(Game.phase == "SELECTION" && player == GameEngineV2Main.actActionPlayer);
    }

    /// <summary>Moves the panel up by "up" layout units to show the player's statistics, or back down if "up" is 0.</summary>
    public Tween Slide(float up, float seconds)
    {
        Node.Need<Element>("Statistics").SetActive(true);
        var tween = ((Element)Node).MoveTo(0, -up, seconds).With(Ease.OutSine);
        return up > 0 ? tween : tween.Then(() => Node.Need<Element>("Statistics").SetActive(false));
    }

    /// <summary>
    /// Updates the panel's two buttons, for emotes and for predefined sentences. On another player's panel they mute that player, which a red line
    /// shows.
    /// </summary>
    /// <param name="isOwn">Whether this is the local player's panel, whose buttons open his emotes and predefined sentences.</param>
    /// <param name="hasButtons">Whether the panel has the two buttons.</param>
    /// <param name="canTalk">Whether the local player can send emotes and predefined sentences now.</param>
    public void DrawMuteButtons(bool isOwn, bool hasButtons, bool canTalk)
    {
        foreach (var (name, mutes) in ((string, HashSet<int>)[])[("MUTE_EMOTES", MutedPlayers.Emotes), ("MUTE_MESSAGES", MutedPlayers.Messages)])
        {
            var button = Node.Need<Element>(name);
            button.SetActive(hasButtons);
            button.Show("red line", !isOwn && mutes.Contains(gpId));
            button.Get<Button>()!.Enabled = !isOwn || canTalk;
        }
    }

    /// <summary>Shows a text in a speech bubble above the panel.</summary>
    public void Speak(string text, float seconds)
    {
        var bubble = Node.Need<Element>("PredefChatBubble");
        bubble.SetText("Text", text);
        bubble.Open();
        CancelCall(nameof(EndSpeech));
        CallLater(nameof(EndSpeech), seconds);
    }

    void EndSpeech() => Node.Need<Element>("PredefChatBubble").Close();
}
