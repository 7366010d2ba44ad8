namespace Vexillora.Client.Social;

/// <summary>The list beside the talk: rooms, friends, foes and invitations, and the conversations with friends.</summary>
public sealed partial class ChatHub
{
    const string RoomScene = "FriendlyGameCreateScene";

    /// <summary>The rooms on offer and where: each has its place in the list.</summary>
    static readonly (int Room, string Key, Func<bool> IsHere)[] doors =
    [
        (ROOM.LOBBY, "league_chat_button", () => true),
        (ROOM.CLAN, "clan_chat_button", () => Main.myData["clanid"].Int > 0),
        (ROOM.ARCHIVES, "saved_messages_button", () => true),
        (ROOM.PREDEF, "predef_messages_button", () => IsIn("CommunityScene")),
        (ROOM.FRIENDLY_GAME, "friendly_game_chat", () => IsIn(RoomScene)),
        (ROOM.TOURNAMENT, "Home_scene_championship_btn", () => IsIn("ChampionshipScene")),
    ];

    /// <summary>All friends, foes and invitations, as told last.</summary>
    public List<JsonValue>? act_friend_list;

    public List<JsonValue> friendLines = [];
    public string filterView = "MESSAGES", lastFilterView = "";

    RowList friendList = null!;
    VexlToggleGroup toggleMenu = null!;
    TextField searchInput = null!;
    Text friendsText = null!;
    Element search = null!, seal = null!;

    /// <summary>Who was here when the list came last: his candle still smokes.</summary>
    HashSet<int> online = [], left = [];

    bool isInvitation;

    /// <summary>Friends and foes may also stand still while somebody searches there.</summary>
    bool updatesItself = true;

    static bool IsIn(string scene) => World.Current.ActiveScene.Name == scene;

    Element InviteTab => toggleMenu.allChildren[^1];

    /// <summary>A hub that opens begins with the first tab.</summary>
    public void DrawToggleMenu()
    {
        foreach (var tab in toggleMenu.allChildren) tab.Say("Label", Lang.Get("chathub_toggle_menu_" + tab.Name.ToLowerInvariant()));
        var first = toggleMenu.allChildren[0];
        if (toggleMenu.active == first) return;
        toggleMenu.Draw(first);
        filterView = first.Name;
    }

    /// <summary>Opens one of the tabs by its name, such as "FRIENDS" for whoever wants to invite somebody.</summary>
    public void OpenTab(string name)
    {
        toggleMenu.Draw(toggleMenu.allChildren.First(tab => tab.Name == name));
        lastFilterView = filterView = name;
        ReDrawFriendList();
    }

    void OnToggleMenuClick(Button tab)
    {
        toggleMenu.Draw((Element)tab.Node);
        filterView = tab.Node.Name;
        if (filterView is not ("FRIENDS" or "DISABLED") || filterView != lastFilterView) ReDrawFriendList();
        lastFilterView = filterView;
    }

    void OnIputChanged() => ReDrawFriendList();
    void OnSearch() => ReDrawFriendList();

    void OnAutoUpdate(bool on)
    {
        updatesItself = on;
        if (on) ReDrawFriendList();
    }

    public void ReDrawFriendList()
    {
        if (act_friend_list is null) return;
        var rooms = doors.Where(door => door.IsHere()).Select(door => new JsonValue { ["id"] = -1, ["room"] = door.Room, ["name"] = Lang.Get(door.Key) }).ToList();
        List<JsonValue> fixedLines = filterView switch
        {
            "MESSAGES" => rooms,
            "INVITES" => [new() { ["id"] = -1, ["addf"] = true, ["name"] = Lang.Get("add_new_friend_button") }, new() { ["id"] = -1, ["writecode"] = true, ["name"] = Lang.Get("invitation_code") }],
            _ => [],
        };
        IEnumerable<JsonValue> people = filterView switch
        {
            "MESSAGES" => act_friend_list.Where(friend => friend["unread"].Bool || friend["last_message_time"].Long != 0)
                .OrderByDescending(friend => friend["unread"].Bool).ThenByDescending(friend => friend["last_message_time"].Long),
            "FRIENDS" => Found(FriendManager.GetFriendList(false, false, false)),
            "ONLINE" => Found(act_friend_list.Where(friend => friend["online"].Bool)),
            "DISABLED" => Found(act_friend_list.Where(friend => FriendManager.IsMyFoe(friend["id"].Int))),
            _ => FriendManager.GetFriendList(true, true, false).Where(entry => entry["invite"].Bool || entry["pending"].Bool),
        };
        friendLines = [.. fixedLines, .. people];
        friendsText.Value = (friendLines.Count - fixedLines.Count).ToString();
        search.SetActive(filterView is "FRIENDS" or "ONLINE" or "DISABLED");
        friendList.Fill("line", friendLines, DrawFriendLine);
    }

    IEnumerable<JsonValue> Found(IEnumerable<JsonValue> people) => people
        .Where(friend => friend["name"].Text.Contains(searchInput.Value.Trim(), StringComparison.CurrentCultureIgnoreCase))
        .OrderBy(friend => friend["name"].Text, StringComparer.CurrentCultureIgnoreCase);

    public int OnHeightItem(int row) => 33;

    void DrawFriendLine(Element row, JsonValue line)
    {
        var (id, back, name) = (line["id"].Int, row.Need<Element>("Back"), line["name"].Text);
        var (isFixed, hasCode, isFoe, isInvited) = (id < 0, line["code"].Text != "", line["foe"].Bool, line["invite"].Bool);
        var (isLobby, isOnline, isCodeOnly) = (IsIn(RoomScene), line["online"].Bool, hasCode && name == "");
        var (isNewCode, isCodeEntry) = (line["addf"].Bool, line["writecode"].Bool);
        var isFriend = !isFixed && !hasCode && !isFoe;

        row.Show("Image", !isFoe && !isNewCode && !isCodeEntry);
        row.Show("FOE", isFoe);
        row.Children.Single(part => part.Name == "ADD").SetActive(isNewCode);
        row.Say("ADD/TXT", name);
        row.Show("CODE", isCodeEntry);
        back.Show("INVITED", isInvited);
        back.Show("WAIT", hasCode && !isInvited || isLobby && isOnline && isFriend && IsPlayer(id) && !HasEntered(id));
        back.Show("ADDED", isLobby && isOnline && isFriend && HasEntered(id));
        back.Show("ONLINE", isOnline && !isFixed && !hasCode);
        back.Show("OFFLINE", !isOnline && isFriend && left.Contains(id));
        back.Show("NOTIF", line["unread"].Bool);
        back.Show("CHAT", isFriend && !line["unread"].Bool && !isLobby);
        back.Show("PROFILE", !isFixed && !isCodeOnly && (!hasCode || isInvited) && !isLobby);
        back.Show("ADD", isFriend && isLobby && !(isOnline && IsPlayer(id)));
        back.Show("REMOVE", isCodeOnly);
        back.Show("SHIELD", !isFixed && !hasCode);
        back.Show("ICON", line["room"].Exists);
        back.Show("SELECTION", isFixed ? line["room"].Exists && line["room"].Int == actRoomId : view == "all" && friendId != 0 && friendId == id);
        if (signs.TryGetValue(line["room"].Int, out var sign)) back.Need<Icon>("ICON").Picture = sign.Icon;
        if (!isFixed && !hasCode) DrawLevel(back.Need<ShieldLvL>("SHIELD"), line);
        back.Style = isFixed ? line["room"].Int == ROOM.FRIENDLY_GAME ? "sign.room" : "sign"
            : isInvited ? "banner.invited" : hasCode ? "banner.waiting" : isFoe ? "banner.foe"
            : CoopUtil.GetTimeDiff(line["vip_expire"].Long) > 0 ? "banner.vip" : "banner";

        var text = row.Need<Text>("TXT");
        text.Value = isNewCode || isCodeEntry ? "" : !hasCode ? name
            : isCodeOnly ? $"{Lang.Get("waiting_for_friend_answer")}\n{Lang.Get("friend_invitation_code")} {line["code"].Text}"
            : Lang.Get(isInvited ? "friend_invitation_receive" : "waiting_friend_request_answer", [new("NAME", name)]);
        (text.Lines, text.Size) = hasCode ? (2, 12) : (1, 16);
        text.Padding = new Sides(!hasCode && back.Need<Element>("WAIT").ActiveSelf ? 64 : 40, 0, hasCode ? 36 : isFixed ? 8 : 98, 0);

        OnPress(row, "Back/PROFILE", () => ProfileV2_external.Open(id));
        OnPress(row, "Back/REMOVE", () => OnRemoveCodeClick(line["code"].Text));
        OnPress(row, "Back/ADD", () => OnAddClick(line));
        back.Need<Element>("ADD").Get<Button>()!.Usable = isOnline;
        row.GetOrAdd<Button>().OnClick(() =>
        {
            SoundManager.Play(SoundManager.instance.clickListSound);
            if (isFoe) OnRemoveFoeClick(id);
            else if (isNewCode) OnAddFriendClick();
            else if (isCodeEntry) row.Need<TextField>("InputField").Focus();
            else if (isInvited) OnFriendInvitationClick(id, line["code"].Text);
            else if (hasCode) OnFriendInvitedClick(id, line["code"].Text);
            else OnFriendClick(id, line["room"].Int);
        });
        if (!isCodeEntry) return;
        row.Say("CODE/TXT", name);
        var field = row.Need<TextField>("InputField");
        OnPress(row, "CODE/OK", () => Redeem(field));
    }

    void Redeem(TextField field)
    {
        if (field.Value.Trim() == "") return;
        OnAcceptFriendCodeClick2(field.Value.Trim());
        field.Value = "";
    }

    /// <summary>The friends have changed, or who of them is here.</summary>
    public void OnFriendlistData()
    {
        act_friend_list = FriendManager.GetFriendList(true, true, true);
        var here = act_friend_list.Where(friend => friend["online"].Bool).Select(friend => friend["id"].Int).ToHashSet();
        (left, online) = ([.. online.Except(here)], here);
        if (Settle()) return;
        if (updatesItself || filterView is not ("FRIENDS" or "DISABLED") || filterView != lastFilterView) ReDrawFriendList();
        if (state == "opened" && friendId != 0 && FriendManager.HasUnreadMsgFrom(friendId)) ReadLetters();
        var (badge, isWaiting) = (InviteTab.Need<Element>("friendNotif"), FriendManager.GetInvitesCount() > 0);
        if (badge.ActiveSelf == isWaiting) return;
        badge.SetActive(isWaiting);
        World.Tweens.Stop(Wobble);
        if (isWaiting) World.Tweens.Number(badge, 0, 1, 2, t => badge.Scale = 1 + .1f * (1 - t) * MathF.Sin(t * 10 * MathF.Tau)).With(Ease.Linear).After(2).Id(Wobble).Loop();
    }

    const string Wobble = "friendNotif";

    /// <summary>An invitation between people who are friends already is over; each new list settles one.</summary>
    bool Settle()
    {
        foreach (var entry in act_friend_list!.Where(entry => entry["id"].Int != 0 && (entry["pending"].Bool || entry["invite"].Bool) && FriendManager.IsMyFriend(entry["id"].Int, false, false)))
        {
            if (entry["pending"].Bool) ConnectionManager.SendFriendReject(entry["code"].Text);
            else ConnectionManager.SendFriendAccept(entry["code"].Text);
            return true;
        }
        return false;
    }

    void ReadLetters()
    {
        ConnectionManager.SendFriendMessages(friendId, 0, 0);
        ConnectionManager.SendFriendSetMessages(friendId);
    }

    public void OnFriendClick(int id, int room)
    {
        if (id < 0)
        {
            OnRoomClick(room);
            ReDrawFriendList();
            return;
        }
        LeaveServerRoom();
        if (id == friendId && !isInvitation) return;
        OpenConversation(id, CheckRoomExsist(ROOM.FRIEND, id));
        if (FriendManager.HasUnreadMsgFrom(id))
        {
            BreakSeal();
            ReadLetters();
        }
        else if (actRoom!.messages.Count == 0) ConnectionManager.SendFriendMessages(id, 0, 0);
    }

    void OpenConversation(int id, Room? known, bool isInvitation = false)
    {
        (friendId, actRoomId, this.isInvitation) = (id, ROOM.FRIEND, isInvitation);
        if (view != "all") SwitchView("messages");
        actRoom = known ?? CreateRoom(ROOM.FRIEND, id);
        EnterActiveRoom();
        ReDrawFriendList();
    }

    /// <summary>The wax jumps off an unread letter.</summary>
    void BreakSeal()
    {
        var letter = (Icon)seal;
        (letter.Picture, letter.Opacity, letter.Scale) = ("mail", 1, 1);
        letter.SetActive(true);
        World.Tweens.Start(letter, new Sequence().Add(letter.ScaleTo(.8f, .15)).Call(() => letter.Picture = "mail-open").Add(letter.ScaleTo(1.15f, .15)).Add(letter.ScaleTo(1, .1))
            .Wait(.8).Add(letter.FadeTo(0, .3)).Call(() => letter.SetActive(false)));
    }

    /// <summary>Who hasn't answered yet can't be written to: only the code stands there.</summary>
    public void OnFriendInvitedClick(int id, string code)
    {
        LeaveServerRoom();
        roomList.RemoveAll(room => room.id == ROOM.FRIEND && room.friend_id == id);
        OpenConversation(id, null, isInvitation: true);
        RemoveBlocks();
        DrawMessageToChat(0, $"{Lang.Get("friend_invitation_code")} {code}", "", 0, (int)Message.MessageType.info, 100, 0, 0, 0);
    }

    public void OnFriendInvitationClick(int id, string code) => ProfileV2_external.Open(id);
    public void OnRemoveFoeClick(int id) => ProfileV2_external.Open(id);
    public void OnAddFriendClick() => ConnectionManager.SendFriendInvite(0);
    public void OnAcceptFriendCodeClick2(string code) => ConnectionManager.SendFriendAccept(code);
    public void OnRemoveCodeClick(string code) => ConnectionManager.SendFriendReject(code);

    /// <summary>Asks a friend into the friendly room.</summary>
    public void OnAddClick(JsonValue friend)
    {
        if (friend["ingame"].Bool) Main.AlertDraw("", Lang.Get("room_invite_ingame"), true, true, "");
        else ConnectionManager.SendRoomInvite(friend["id"].Int);
    }

    public static bool IsPlayer(int userid) => Guest(userid).Exists;
    static bool HasEntered(int userid) => Guest(userid)["entered"].Bool;
    static JsonValue Guest(int userid) => Main.fgData["users"].Take(3).FirstOrDefault(user => user["id"].Int == userid) ?? JsonValue.Missing;

    /// <summary>One ring for each letter that arrives.</summary>
    void OnFriendMessagesChanged(JsonValue notice)
    {
        if (notice["message"].Any(letter => letter["userid"].Int != Me)) PlayNews();
    }

    void OnFriendMsgDataChanged(JsonValue letters)
    {
        if (actRoomId != ROOM.FRIEND || letters["friendid"].Int != friendId || isInvitation) return;
        Empty(ROOM.FRIEND);
        if (letters["messages"].Count == 0) AddHouseLine(ROOM.FRIEND, Lang.Get("chat_friend_welcome"));
        foreach (var letter in letters["messages"])
        {
            var isTheirs = (letter["incoming"].Int & 1) != 0;
            SendMessageToChat(letter["msgid"].Int, letter["message"].Text, isTheirs ? actRoom!.name : Main.myData["name"].Text, isTheirs ? friendId : Me,
                (int)Message.MessageType.playerMessage, ROOM.FRIEND, letter["incoming"].Int, letter["time"].Int, isTheirs ? 0 : Main.myData["vip_expire"].Int, 0);
        }
    }
}
