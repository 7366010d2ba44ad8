namespace Vexillora.Client.Match;

/// <summary>Panel of one player: name, clan, points and boosters. A click opens his statistics.</summary>
public sealed class UICanvasPlayerBoxPlayerRow : Component
{
    static readonly string[] statistics = ["season_best", "season_points", "mcq_asked", "mcq_good", "gq_asked", "gq_hit", "gq_win"];

    /// <summary>"open" while the statistics are shown, else "closed".</summary>
    public string state = "closed";

    /// <summary>The player who is shown: user id, position on the screen, and seat number.</summary>
    public int userid, pid, gpId;

    int points;

    static GameState Game => GameEngineV2Main.gameData!;

    void OnRowClick() => Node.Above<UICanvasPlayerbox>()!.OpenPlayerColumn(this);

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

    /// <summary>Shows the points. Changes are counted up or down, so that they are noticed.</summary>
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
        if (Game.gamerule == "coop" && player.gpId == 3) (values[2], values[3]) = (Game.lord_attack, Game.lord_occupy);
        for (var i = 0; i < statistics.Length; i++)
            if (Node.Find<Text>(statistics[i]) is { } text) text.Value = CoopUtil.FormatNumbers(values[i]);
    }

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
        if (Node.Find<Element>("duel_massgame") is not { } own) return;
        own.SetActive(Game.gamerule == "duel_massgame" && player.userid == me["userid"].Int);
        own.SetText("myName", me["name"].Text);
        if (GameEngineV2Main.massGameData is not { } mass) return;
        own.Show("MyStats", Game.state != "START");
        own.SetText("teamplayer", mass.teamplayer.ToString());
        own.SetText("mastermind", mass.mastermind.ToString());
        own.SetText("sharpshooter", mass.sharpshooter.ToString());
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

    /// <summary>Shows the two boosters for the map, "build" and "wings". A used one is pale.</summary>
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

    public Tween Slide(float up, float seconds)
    {
        Node.Need<Element>("Statistics").SetActive(true);
        var tween = ((Element)Node).MoveTo(0, -up, seconds).With(Ease.OutSine);
        return up > 0 ? tween : tween.Then(() => Node.Need<Element>("Statistics").SetActive(false));
    }

    public void DrawTalk(bool isOwn, bool hasButtons, bool mayTalk)
    {
        foreach (var (name, mutes) in ((string, HashSet<int>)[])[("MUTE_EMOTES", Mutes.Emotes), ("MUTE_MESSAGES", Mutes.Messages)])
        {
            var button = Node.Need<Element>(name);
            button.SetActive(hasButtons);
            button.Show("red line", !isOwn && mutes.Contains(gpId));
            button.Get<Button>()!.Enabled = !isOwn || mayTalk;
        }
    }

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
