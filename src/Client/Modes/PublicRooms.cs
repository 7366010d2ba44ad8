namespace Vexillora.Client.Modes;

/// <summary>What both halls for playing with friends have: the list of open rooms, asked for every few seconds, and the entry by a code.</summary>
public abstract class PublicRooms : Component
{
    const double PollSeconds = 3;
    const int LordsLevel = 14;

    /// <summary>Marks the rooms of the player's own language and those in international English; the rest goes by the language's number.</summary>
    const int OwnLanguage = 9000, International = 1000;

    /// <summary>The list as it came last, and its number, which the next question names.</summary>
    protected JsonValue publicRoomsData = JsonValue.Missing;
    protected int generation;
    protected bool firstLoad = true;

    /// <summary>The rooms on show, and the message that they are from.</summary>
    protected List<JsonValue> act_data_list = [];
    protected JsonValue act_data = JsonValue.Missing;

    protected RowList scroll = null!;
    protected Element publicRoomsPanel = null!, refreshListHigh = null!, nobody = null!;
    protected Text refreshListtext = null!;

    /// <summary>Rooms that hang there already; a new one is nailed on.</summary>
    HashSet<string> hanging = [];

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

    void OnRoomPublicSend() => LoadingRibbon.Hide();

    public virtual void OnPublicRoomsLoaded(JsonValue data)
    {
        LoadingRibbon.Hide();
        refreshListHigh.SetActive(true);
        generation = data["generation"].Int;
        publicRoomsData = data;
    }

    /// <summary>Shows the newest list.</summary>
    public void SetScrollView()
    {
        refreshListHigh.SetActive(false);
        TakeRooms();
        nobody.SetActive(act_data_list.Count == 0);
        var fresh = act_data_list.Select(room => room["code"].Text).Except(hanging).ToHashSet();
        var isFirst = hanging.Count == 0;
        hanging = [.. act_data_list.Select(room => room["code"].Text)];
        scroll.Fill("note", act_data_list, (row, room) =>
        {
            OnFillItem(row, room);
            if (fresh.Remove(room["code"].Text) && !isFirst) NailOn(row);
        });
    }

    /// <summary>Rooms without foes, those in the player's language first, then the international ones.</summary>
    protected void TakeRooms()
    {
        act_data = publicRoomsData;
        act_data_list = [.. act_data["list"].Where(room => !room["users"].Any(user => FriendManager.IsMyFoe(user["id"].Int)))];
        act_data_list.Sort(SortList);
        act_data_list.Reverse();
    }

    public static int SortList(JsonValue a, JsonValue b) => Key(a).CompareTo(Key(b));

    static int Key(JsonValue room) => room["langid"].Int switch
    {
        1 => International,
        var language when language == Lang.GetLangIdIndex(Lang.langId) => OwnLanguage,
        var language => language,
    };

    static void NailOn(Element row)
    {
        SoundManager.Play(SoundManager.instance.nailSound);
        row.Scale = 1.12f;
        row.ScaleTo(1, .25).With(Ease.OutBack);
    }

    public void OnFillItem(Element row, JsonValue room)
    {
        var (kind, code) = (room["gametype"].Text.FirstOrDefault(), room["code"].Text);
        row.GetOrAdd<Button>().OnClick(() => EnterToExcitingRoom(code));
        row.StopMotion("scale");
        row.Scale = 1;
        var item = row.Need<Element>("Normal_item");
        item.Say("Date", code);
        item.Need<Art>("Map").Data = room["mapid"].Text is "" ? "random" : room["mapid"].Text;
        item.Need<Element>("Flags").Get<Flags>()!.Draw(Lang.GetLangIdString(room["langid"].Int));
        foreach (var sign in item.Need<Element>("GameType").Elements) sign.SetActive(sign.Name == kind.ToString());
        for (var seat = 0; seat < 3; seat++) DrawPlayer(item.Need<Element>($"player{seat + 1}"), room["users"][seat], seat, isLord: kind == '1' && seat == 2);
        item.Show("player3", kind != '4'); // two fight a duel
    }

    static void DrawPlayer(Element place, JsonValue user, int seat, bool isLord)
    {
        var isHuman = user["id"].Int > 0;
        var shield = place.Need<Element>("SHIELD").Get<ShieldLvL>()!;
        if (isLord) shield.DrawLvL(LordsLevel);
        else shield.Draw(user["season_best"].Int);
        place.Show("SHIELD", isHuman);
        place.Show("robot", !isHuman);
        place.Say("name", isLord ? Lang.Get("friendly_lord_evil_name") : user["name"].Text is not "" and var name ? name : Lang.Get($"bot_player_{seat + 1}_name"));
    }

    public void EnterToExcitingRoom(string code) => ConnectionManager.SendRoomEnter(code);

    /// <summary>The length of a code tells what it opens: a mass duel, a tournament or a room. A whole invitation opens its room on whichever server that is.</summary>
    public static void EnterCode(string code)
    {
        if (Invitation.Read(code) is not null)
        {
            GameClient.TakeLink(code);
            return;
        }
        switch (code.Length)
        {
            case 3: ConnectionManager.SendJoinCodeMassGame(code); break;
            case 4: TournamentCode.Join(code); break;
            case > 4: ConnectionManager.SendRoomEnter(code); break;
        }
    }

    /// <summary>At once: the match opens itself a moment later and must not be replaced.</summary>
    void OnMassgameJoin() => Main.LoadScene("WaitingScene");

    protected override void Destroyed() => CancelCalls();
}
