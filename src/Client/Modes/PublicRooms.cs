namespace Vexillora.Client.Modes;

/// <summary>
/// Base of the start pages for playing with friends. It lists the public rooms, asks for them every few seconds, and lets the player join by a code.
/// </summary>
public abstract class PublicRooms : Component
{
    /// <summary>Seconds between two requests for the list of public rooms.</summary>
    const double PollSeconds = 3;

    /// <summary>Level on the shield of the dark lord, the opponent in coop matches.</summary>
    const int LordsLevel = 14;

    /// <summary>Sort key of rooms in the player's language, which come first.</summary>
    const int OwnLanguage = 9000;
    /// <summary>Sort key of rooms in English, which come after those in the player's language.</summary>
    const int International = 1000;

    /// <summary>The server's latest list of public rooms.</summary>
    protected JsonValue publicRoomsData = JsonValue.Missing;
    /// <summary>Version of the list. The server sends the list again only if it has changed.</summary>
    protected int generation;
    protected bool firstLoad = true;

    /// <summary>The rooms that are shown, in their order.</summary>
    protected List<JsonValue> act_data_list = [];
    /// <summary>The server's message from which the shown rooms were taken.</summary>
    protected JsonValue act_data = JsonValue.Missing;

    protected VirtualList scroll = null!;
    /// <summary>Panel with the list of public rooms, badge for a newer list that isn't shown yet, and notice that there are no rooms.</summary>
    protected Element publicRoomsPanel = null!, refreshListHigh = null!, nobody = null!;
    protected Text refreshListtext = null!;

    /// <summary>Codes of the rooms that are already shown. New ones appear with an animation.</summary>
    HashSet<string> shownCodes = [];

    protected override void Created()
    {
        publicRoomsPanel.SetActive(false);
        refreshListHigh.SetActive(false);
        Draw();
    }

    protected virtual void Draw()
    {
        refreshListtext.SetKey("friendly_public_list_refresh");
        CancelCall(nameof(LoadPublicRooms));
        CallEvery(nameof(LoadPublicRooms), 0, PollSeconds);
        if (publicRoomsData.Exists) SetScrollView();
    }

    void OnMyDataChanged() => Draw();

    public void LoadPublicRooms()
    {
        LoadingRibbon.Show();
        ConnectionManager.SendGetPublicRooms(generation);
    }

    /// <summary>Hides the hourglass after the server has answered the request for the list of public rooms.</summary>
    void OnRoomPublicSend() => LoadingRibbon.Hide();

    public virtual void OnPublicRoomsLoaded(JsonValue data)
    {
        LoadingRibbon.Hide();
        refreshListHigh.SetActive(true);
        generation = data["generation"].Int;
        publicRoomsData = data;
    }

    /// <summary>Shows the newest list of public rooms.</summary>
    public void SetScrollView()
    {
        refreshListHigh.SetActive(false);
        UseNewestList();
        nobody.SetActive(act_data_list.Count == 0);
        var fresh = act_data_list.Select(room => room["code"].Text).Except(shownCodes).ToHashSet();
        var isFirst = shownCodes.Count == 0;
        shownCodes = [.. act_data_list.Select(room => room["code"].Text)];
        scroll.Fill("note", act_data_list, (row, room) =>
        {
            OnFillItem(row, room);
            if (fresh.Remove(room["code"].Text) && !isFirst) AnimateNewRow(row);
        });
    }

    /// <summary>
    /// Takes the rooms to show from the server's latest list. Rooms with players whom the player has blocked are left out, and rooms in his language
    /// come first.
    /// </summary>
    protected void UseNewestList()
    {
        act_data = publicRoomsData;
        act_data_list = [.. act_data["list"].Where(room => !room["users"].Any(user => FriendManager.IsMyFoe(user["id"].Int)))];
        act_data_list.Sort(SortList);
        act_data_list.Reverse();
    }

    /// <summary>Compares two public rooms by their language, for sorting.</summary>
    public static int SortList(JsonValue a, JsonValue b) => SortKey(a).CompareTo(SortKey(b));

    static int SortKey(JsonValue room) => room["langid"].Int switch
    {
        1 => International,
        var language when language == Lang.GetLangIdIndex(Lang.langId) => OwnLanguage,
        var language => language,
    };

    static void AnimateNewRow(Element row)
    {
        SoundManager.Play(SoundManager.instance.nailSound);
        row.Scale = 1.12f;
        row.ScaleTo(1, .25).With(Ease.OutBack);
    }

    public void OnFillItem(Element row, JsonValue room)
    {
        var kind = room["gametype"].Text.FirstOrDefault();
        var code = room["code"].Text;
        row.GetOrAdd<Button>().OnClick(() => EnterToExcitingRoom(code));
        row.StopAnimation("scale");
        row.Scale = 1;
        var item = row.Need<Element>("Normal_item");
        item.SetText("Date", code);
        item.Need<Art>("Map").Data = room["mapid"].Text is "" ? "random" : room["mapid"].Text;
        item.Need<Element>("Flags").Get<Flags>()!.Draw(Lang.GetLangIdString(room["langid"].Int));
        foreach (var sign in item.Need<Element>("GameType").Elements) sign.SetActive(sign.Name == kind.ToString());
        for (var seat = 0; seat < 3; seat++) DrawPlayer(item.Need<Element>($"player{seat + 1}"), room["users"][seat], seat, isLord: kind == '1' && seat == 2);
        item.Show("player3", kind != '4'); // a duel has two players
    }

    /// <summary>Shows a player of a listed room, with name and shield. "isLord" is true for the dark lord, the opponent in coop matches.</summary>
    static void DrawPlayer(Element place, JsonValue user, int seat, bool isLord)
    {
        var isHuman = user["id"].Int > 0;
        var shield = place.Need<Element>("SHIELD").Get<ShieldLvL>()!;
        if (isLord) shield.DrawLvL(LordsLevel);
        else shield.Draw(user["season_best"].Int);
        place.Show("SHIELD", isHuman);
        place.Show("robot", !isHuman);
        var name = user["name"].Text;
        if (isLord) name = Lang.Get("friendly_lord_evil_name");
        else if (name == "") name = Lang.Get($"bot_player_{seat + 1}_name");
        place.SetText("name", name);
    }

    /// <summary>Enters one of the listed rooms.</summary>
    public void EnterToExcitingRoom(string code) => ConnectionManager.SendRoomEnter(code);

    /// <summary>Removes blanks from a typed or pasted code, and writes it in capitals, as codes are. Invitation links stay as they are.</summary>
    public static string CleanCode(string typed) => typed.Contains('/') ? typed.Trim() : typed.Replace(" ", "").ToUpperInvariant();

    /// <summary>
    /// Joins a mass duel (two large teams), a tournament or a room, depending on the code's length: 3, 4 or more characters. Also accepts invitation
    /// links, which can lead to other servers.
    /// </summary>
    public static void EnterCode(string code)
    {
        if (Invitation.Parse(code) is not null)
        {
            GameClient.OpenInvitationLink(code);
            return;
        }
        switch (code.Length)
        {
            case 3: ConnectionManager.SendJoinCodeMassGame(code); break;
            case 4: TournamentCode.Join(code); break;
            case > 4: ConnectionManager.SendRoomEnter(code); break;
        }
    }

    /// <summary>Opens the waiting screen at once. With a transition, it would open later and could cover the match.</summary>
    void OnMassgameJoin() => Main.LoadScene("WaitingScene");

    protected override void Destroyed() => CancelCalls();
}
