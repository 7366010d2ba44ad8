using Vexillora.Client.Places;

namespace Vexillora.Client.Clans;

/// <summary>Base class of the two pages about another clan: one with its results, the other with its description.</summary>
public abstract class OtherClanPage : Component
{
    /// <summary>The clan's data, and the buttons with which the player joins it or offers a merger. Both are hidden until the clan has loaded.</summary>
    Element page = null!, answers = null!;
    protected VirtualList members = null!;
    PlaceView place = null!;
    VexlToggleGroup CLAN_PAGE_TOGGLE_GROUP = null!;
    Element CLAN_RESULT = null!, CLAN_INFO = null!;

    ClanShield? arms;
    GateDoor? door;

    /// <summary>Data of the clan that the player is looking at; <see cref="JsonValue.Missing"/> until they have loaded.</summary>
    public static JsonValue Clan => ClanV2Helper.externalClanData["id"].Int == ClanV2Helper.externalClanId ? ClanV2Helper.externalClanData : JsonValue.Missing;

    protected abstract void DrawPage(JsonValue clan);

    /// <summary>Returns which of the two tabs, for the clan's results and its description, belongs to this page.</summary>
    protected abstract Element ChooseTab(Element results, Element info);

    protected override void Created() => CLAN_PAGE_TOGGLE_GROUP.allChildren = [CLAN_RESULT, CLAN_INFO];

    /// <summary>Opens the page of the player's own clan instead, if he has joined the viewed clan and "Back" has led him here.</summary>
    protected override void FirstFrame()
    {
        if (Main.myData["clanid"].Int is > 0 and var own && own == ClanV2Helper.externalClanId) ClanV2Helper.ReopenClans();
    }

    protected override void ShownAgain() => Update();

    public void Draw()
    {
        if (!Clan.Exists) return;
        ShowClan(true);
        LoadingRibbon.Hide();
        var tab = ChooseTab(CLAN_RESULT, CLAN_INFO);
        if (CLAN_PAGE_TOGGLE_GROUP.active != tab) CLAN_PAGE_TOGGLE_GROUP.Draw(tab);
        Node.Get<ClanV2ExternalMenu>()!.Draw();

        arms ??= ClanHall.AddCoatOfArms(place, outside: true);
        arms.DrawOfClan(Clan["shield"].Text, Clan["gold_best"].Int);
        var entry = Clan["join_mode"].Int switch
        {
            2 => Entry.Open,
            0 => Entry.Sealed,
            _ => Entry.Shut,
        };
        if (door is null) door = ClanHall.AddDoors(place, entry);
        else if (door.Entry != entry) door.Entry = entry;
        DrawPage(Clan);
    }

    void ShowClan(bool on)
    {
        page.SetActive(on);
        answers.SetActive(on);
    }

    protected void Load()
    {
        ShowClan(false);
        ClanV2Helper.LoadClanData(ClanV2Helper.externalClanId, true);
    }

    void OnClanData(JsonValue clan)
    {
        var isMine = clan["id"] == Main.myData["clanid"];
        var isOfferAnswered = clan["merge_send"].Int == 0 && Clan["merge_recv"] == clan["id"];
        if (isMine && isOfferAnswered) HandleMergeAnswer(clan["members"]);
        Draw();
    }

    /// <summary>
    /// Handles the viewed clan's answer to the offer to merge it with the player's clan. After a merger, opens the player's clan; after a refusal,
    /// reloads the viewed clan.
    /// </summary>
    /// <param name="ownMembers">Current members of the player's clan. After a merger, they include those of the viewed clan.</param>
    static void HandleMergeAnswer(JsonValue ownMembers)
    {
        if (ownMembers.Any(member => member["userid"] == Clan["members"][0]["userid"])) ClanV2Helper.ReopenClans();
        else ClanV2Helper.LoadClanData(ClanV2Helper.externalClanId, false);
    }

    /// <summary>If the player has just become a member of this clan, opens the castle gate in the 3D background. Otherwise updates the page.</summary>
    void OnMyDataChanged()
    {
        if (door is not null && Main.myData["clanid"].Int == ClanV2Helper.externalClanId) door.Entry = Entry.Open;
        else Update(); // his request was declined, or an invitation has come
    }

    /// <summary>Updates the page after the server has refused what the player wanted, such as to join the clan.</summary>
    void OnClanRelationChanged() => Update();

    /// <summary>Redraws the page, and requests the clan's data again. The server doesn't send them by itself when they change.</summary>
    void Update()
    {
        Draw();
        ClanV2Helper.LoadClanData(ClanV2Helper.externalClanId, false);
    }

    void OnClanMergeRequestSuccess() => Reload(nameof(OnClanMergeRequestSuccess));
    void OnClanMergeRevokeSuccess() => Reload(nameof(OnClanMergeRevokeSuccess));

    /// <summary>Requests the clan's data again. The reason is only written to the log.</summary>
    void Reload(string reason)
    {
        Main.TraceLog(reason);
        ClanV2Helper.externalClanData = JsonValue.Missing;
        Load();
    }

    /// <summary>Returns to the screen from which the player has opened the clan, because it no longer exists.</summary>
    [OnOk("CLAN_IS_GONE")]
    void OnClanIsGone()
    {
        Main.history.RemoveAll(screen => screen.StartsWith("ClanV2ExternalClan", StringComparison.Ordinal)); // also the clan's other page
        Main.history.Add(World.ActiveScene.Name); // HistoryBack expects the current screen at the end
        Main.HistoryBack();
    }

    /// <summary>Reloads the clan after the server has replied that the player has no invitation to it.</summary>
    [OnOk("clan_join_missing_invite")]
    void clan_join_missing_invite() => Reload(nameof(clan_join_missing_invite));

    /// <summary>
    /// Fills the list of members, sorted by the fields in "order" with the highest values first. Each row shows the icon and the value of "field";
    /// "opensOwn" tells whether the player can click his own row.
    /// </summary>
    protected void FillMembers(JsonValue clan, string icon, string field, bool opensOwn, params string[] order)
    {
        var sorted = clan["members"].OrderByDescending(member => member[order[0]].Int);
        foreach (var key in order.Skip(1)) sorted = sorted.ThenByDescending(member => member[key].Int);
        members.Fill("member", [.. sorted.Index()], (row, entry) =>
        {
            MemberRow.Draw(row, entry.Item, entry.Index + 1);
            MemberRow.SetValue(row, icon, MemberRow.FormatNumber(entry.Item[field]));
            MemberRow.OnPress(row, opensOwn || !MemberRow.IsMe(entry.Item) ? () => Open(entry.Item) : null);
        });
    }

    /// <summary>Opens the profile of a member. Guests get the account screen instead, where they can register.</summary>
    static void Open(JsonValue member)
    {
        SoundManager.Play(SoundManager.instance.clickListSound);
        if (ConnectionManager.loginAuth == "EMAIL") MemberRow.OpenProfile(member["userid"].Int);
        else Main.ChangeScene("AccountManagement");
    }
}
