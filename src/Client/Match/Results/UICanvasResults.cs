namespace Vexillora.Client.Match;

/// <summary>
/// The results page of a match. Its sections depend on the kind of match. When the player closes it, the client asks the server to close the
/// match, and then opens the next screen.
/// </summary>
public sealed partial class UICanvasResults : Component
{
    /// <summary>Seconds from the end of a practice match to a message that suggests a ranked match.</summary>
    const double PracticeNoticeAfter = 2;

    /// <summary>User id of the player whom a message box offers to invite as a friend.</summary>
    public static int friendInviteUserId;
    /// <summary>User id of the player whom a message box offers to remove from the list of foes (blocked players).</summary>
    public static int deleteFoeUserId;

    /// <summary>
    /// Sections of the page: invitations of opponents as friends, stars, season points (on shields), how the season points were calculated, and
    /// tournament cups.
    /// </summary>
    public Element friendInviteGo = null!, starsGo = null!, shieldsGo = null!, pointDetailsGo = null!, tournamentCupsGo = null!;
    /// <summary>
    /// Sections of the page: note for a player who has left early, note after a training match, best members of both teams (if teams have played),
    /// and chat.
    /// </summary>
    public Element earlyLeaveGo = null!, trainingGo = null!, duelMassgameHost = null!, chat = null!;

    /// <summary>
    /// Row with today's season points or tournament results, and the stars (2 for a victory, 1 for second place) that the player has won today.
    /// </summary>
    Element todayGo = null!;
    /// <summary>Stars that the player has got today in matches of the same kind as this one.</summary>
    Element lasts = null!;

    static GameState Game => GameEngineV2Main.gameData!;
    static GameResult Result => Game.result;
    static JsonValue Scores => Main.myData["scores"];
    static Main.GAMETYPES Type => (Main.GAMETYPES)Game.gametype;

    public void Draw()
    {
        Element[] sections =
        [
            friendInviteGo, starsGo, shieldsGo, pointDetailsGo, tournamentCupsGo, earlyLeaveGo, trainingGo, duelMassgameHost, chat, todayGo, bigCup,
        ];
        foreach (var section in sections) section.SetActive(false);
        DrawVerdict();
        if (Game.gamerule == "duel_massgame") DrawTopLists();
        else if (Result.early_leave) earlyLeaveGo.SetActive(true);
        else if (GameEngineV2Main.is_friendlygame)
        {
            DrawFriendButtons();
            DrawStars();
            if (Result.season_points > 0) DrawShields();
            DrawPointDetails();
            OpenChat();
        }
        else if (GameEngineV2Main.is_standardgame)
        {
            DrawFriendButtons();
            DrawStars();
            DrawShields();
            DrawPointDetails();
        }
        else if (GameEngineV2Main.is_tournament)
        {
            DrawFriendButtons();
            DrawStars();
            DrawCups();
            DrawPointDetails();
        }
        else if (Type == Main.GAMETYPES.ONBOARDING) trainingGo.SetActive(true); // tells the player that training matches bring neither stars nor points
        else if (GameEngineV2Main.is_practice && !isPraised && !IsCallPending(nameof(ShowPracticeNotice)))
            CallLater(nameof(ShowPracticeNotice), PracticeNoticeAfter);
        var isMatchWithAds = GameEngineV2Main.is_friendlygame || GameEngineV2Main.is_standardgame || GameEngineV2Main.is_practice;
        if (NeedsInterstitial && !Result.early_leave && isMatchWithAds) VexilloraAdManager.RequestInterstitial();
    }

    void ShowPracticeNotice() => Main.AlertDraw("", Lang.Get("game_end_practice"), true, false, "");

    public void OnClose(Button button)
    {
        if (Game.gamerule == "duel_massgame") ConnectionManager.SendMassGameLeave();
        else ConnectionManager.SendVXCloseCommand();
        ConnectionManager.ShowNetworkTresholdAlert();
        UICanvas.DisableBriefly((Element)button.Node);
    }

    /// <summary>Opens the next screen after the server has closed the match.</summary>
    public void OnGameClosed()
    {
        if (NeedsInterstitial) Main.ChangeScene("GameEndPromoScene");
        else if (GameEngineV2Main.is_tournament) Main.ChangeScene("ChampionshipScene");
        else if (Scores["daily_season_offer"].Int > 0) Main.ChangeScene("SavePointsScene");
        else Main.ChangeScene(Main.SceneAfterMatch);
    }

    /// <summary>Whether the player sees an advertisement after this match.</summary>
    static bool NeedsInterstitial
    {
        get
        {
            var hasNewLevel = Main.rewardData["type"] == "reward" && Main.rewardData["reward"] == "LEVELUP";
            return Main.myData["market"]["interstitial_enabled"].Bool && !hasNewLevel && !GameEngineV2Main.is_tournament;
        }
    }

    /// <summary>Updates the friend buttons when a new friend list has arrived.</summary>
    public void OnFriendlistData()
    {
        if (friendInviteGo.ActiveSelf) DrawFriendButtons();
    }

    void DrawFriendButtons()
    {
        friendInviteGo.SetActive(true);
        var isDuel = Game.gamerule is "duel" or "duel_massgame";
        UICanvas.ShowChildGameObject(friendInviteGo, isDuel ? "2players" : "3players");
        var places = friendInviteGo.Need<Element>(isDuel ? "2players" : "3players");
        for (var place = 1; place <= (isDuel ? 2 : 3); place++)
        {
            var player = GameEngineV2Main.GetPlayerFromPid(place);
            var isStranger = player is { userid: > 100 } && player != GameEngineV2Main.myPlayer && !FriendManager.IsMyFriend(player.userid, true, false);
            places.Show("AddFriendP" + place, isStranger);
            places.Show("DeleteFoeP" + place, player is not null && FriendManager.IsMyFoe(player.userid));
        }
    }

    /// <summary>Asks whether to invite a player as a friend. "place" is his position on the screen, from 1 on the left.</summary>
    public void OnFriendInviteClick(int place)
    {
        friendInviteUserId = GameEngineV2Main.GetPlayerFromPid(place)?.userid ?? 0;
        Main.AlertDraw(Lang.Get("friend_invite_confirmation_title"), Lang.Get("friend_invite_confirmation_text"), true, true, "GAMEEND_FRIEND_INVITE");
    }

    [OnOk("GAMEEND_FRIEND_INVITE")]
    static void InviteFriend() => ConnectionManager.SendFriendInvite(friendInviteUserId);

    /// <summary>
    /// Asks whether to remove a player from the list of foes (blocked players). "place" is his position on the screen, from 1 on the left.
    /// </summary>
    public void OnDeleteFoeClick(int place)
    {
        deleteFoeUserId = GameEngineV2Main.GetPlayerFromPid(place)?.userid ?? 0;
        Main.AlertDraw("", Lang.Get("delete_foe_alert"), true, true, "GAMEEND_DELETE_FOE");
    }

    /// <summary>Removes the chosen player from the list of foes (blocked players).</summary>
    [OnOk("GAMEEND_DELETE_FOE")]
    static void RemoveFoe() => ConnectionManager.SendDeleteFoe(deleteFoeUserId);

    /// <summary>Shows the best members of both teams after a mass duel (a match of two teams that vote).</summary>
    void DrawTopLists()
    {
        duelMassgameHost.SetActive(true);
        foreach (var (name, team) in ((string, GamePlayer)[])[("p1", Game.p1), ("p2", Game.p2)])
        {
            var row = duelMassgameHost.Need<Element>(name);
            var best = team.toplist;
            GameEngineV2Main.SetUIPlayerColor(row, team.color);
            row.SetText("TeamName", team.name);
            Say("top1", best.teamplayer_name, best.teamplayer_points);
            Say("top2", best.mastermind_name, best.mastermind_points);
            Say("top3", best.sharpshooter_name, best.sharpshooter_points);

            void Say(string entry, string who, int points) => row.SetText(entry + "/Name", who == "" ? "" : $"{who}\n{points}");
        }
    }
}
