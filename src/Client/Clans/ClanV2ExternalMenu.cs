namespace Vexillora.Client.Clans;

/// <summary>
/// Menu on the pages about another clan. Players without a clan can join or answer an invitation; clan leaders can offer to merge the two clans.
/// </summary>
public sealed class ClanV2ExternalMenu : Component
{
    /// <summary>What the main button does about the viewed clan.</summary>
    enum ButtonAction
    {
        /// <summary>Joins the clan, requests to join it, or accepts its invitation.</summary>
        Join,
        /// <summary>Withdraws the player's request to join the clan.</summary>
        Revoke,
        /// <summary>Offers to merge the clan with the player's own.</summary>
        Merge,
        /// <summary>Tells that the clan accepts no offers to merge.</summary>
        MergeDisabled,
        /// <summary>Tells that one of the two clans must first answer an offer to merge that it has received.</summary>
        MergePending,
        /// <summary>Withdraws the offer to merge.</summary>
        MergeRevoke,
        /// <summary>Tells that the player's clan has already offered a merger to another clan.</summary>
        MergeSent
    }

    static readonly Dictionary<ButtonAction, (string Label, string Icon)> actions = new()
    {
        [ButtonAction.Join] = ("Clan_scene_title_list_of_clans_toggle_menu_join", "doors/2"),
        [ButtonAction.Revoke] = ("registration_revoke_from_clan", "cross"),
        [ButtonAction.Merge] = ("clan_merge_button", "banner"),
        [ButtonAction.MergeDisabled] = ("clan_merge_button_disabled", "forbidden"),
        [ButtonAction.MergePending] = ("clan_merge_button_pending", "hourglass"),
        [ButtonAction.MergeRevoke] = ("clan_merge_button_revoke", "cross"),
        [ButtonAction.MergeSent] = ("clan_merge_button_sent", "mail"),
    };

    Element hint = null!, CLAN_JOIN = null!, INVITE_REJECT = null!, LIST_OF_CLANS = null!;

    /// <summary>What the main button does at the moment.</summary>
    ButtonAction action;

    static JsonValue ViewedClan => OtherClanPage.Clan;
    static JsonValue OwnClan => ClanV2Helper.myClanData;
    static bool HasClan => Main.myData["clanid"].Int >= 1;

    /// <summary>Whether the player leads his clan.</summary>
    static bool IsLeader => HasClan && ClanV2Helper.myClanDataMyUser["rank"].Int > 2;
    static bool HasRequested => Main.myData["clanrequest"].Int is > 0 and var id && id == ViewedClan["id"].Int;
    static bool IsInvited => Main.myData["claninvite"].Int is > 0 and var id && id == ViewedClan["id"].Int;

    protected override void Created() => Binding.Fill(this, Node);

    public void Draw()
    {
        action = ChooseAction();
        var (label, icon) = actions[action];
        var joinMode = ViewedClan["join_mode"].Int;
        var hasDoor = action == ButtonAction.Join && joinMode is >= 0 and <= 2;
        CLAN_JOIN.SetText("Label", Lang.Get(IsInvited ? "clan_invite_accept" : label));
        CLAN_JOIN.Need<Icon>("Background").IconName = hasDoor ? "doors/" + joinMode : icon;
        CLAN_JOIN.Get<Button>()!.Enabled = action > ButtonAction.Revoke || IsInvited || CanJoin();
        hint.SetActive(!HasClan && !IsInvited && !CanJoin());
        hint.SetText("Why", Lang.Get(ReasonForRefusal()));

        LIST_OF_CLANS.Get<Button>()!.Enabled = !HasRequested;
        LIST_OF_CLANS.SetActive(!IsInvited);
        INVITE_REJECT.SetActive(IsInvited);
        INVITE_REJECT.SetText("Label", Lang.Get("clan_invite_reject"));
    }

    /// <summary>Whether the player can join the clan without an invitation, either at once or after a request.</summary>
    static bool CanJoin() => !HasClan && SpeaksMyLanguage && ViewedClan["join_mode"].Int is 1 or 2
        && ViewedClan["join_level"].Int <= CoopUtil.GetSeasonLevel(Main.myData["scores"]["season_best"].Int);

    /// <summary>Returns the text key for the reason why the player can't join the clan.</summary>
    static string ReasonForRefusal()
    {
        if (!SpeaksMyLanguage) return "clan_other_language";
        return ViewedClan["join_mode"].Int == 0 ? ClanJoinRules.Texts[0] : "insufficient_level_alert";
    }

    static bool SpeaksMyLanguage => ViewedClan["langid"].Int == Lang.GetLangIdIndex();

    static ButtonAction ChooseAction()
    {
        if (IsLeader && !ClanV2Helper.HasFlag(ViewedClan, ClanV2Helper.Flags.CF_MERGE_DISABLED)) return ChooseMergeAction();
        return HasRequested && !IsInvited ? ButtonAction.Revoke : ButtonAction.Join;
    }

    /// <summary>
    /// Returns what the main button does if the player is himself the leader of another clan, and could merge it with the viewed one.
    /// </summary>
    static ButtonAction ChooseMergeAction()
    {
        var own = OwnClan["id"].Int;
        var requestingClan = ViewedClan["merge_recv"].Int;
        if (OwnClan["merge_send"].Int >= 1 && requestingClan != own) return ButtonAction.MergeSent;
        if (ClanV2Helper.HasFlag(ViewedClan, ClanV2Helper.Flags.CF_REJECT_MERGE)) return ButtonAction.MergeDisabled;
        if (requestingClan >= 1) return requestingClan == own ? ButtonAction.MergeRevoke : ButtonAction.MergePending;
        return OwnClan["merge_recv"].Int >= 1 ? ButtonAction.MergePending : ButtonAction.Merge;
    }

    void OnToggleMenuClick(string button)
    {
        switch (button)
        {
            case "CLAN_RESULT": Main.ChangeScene("ClanV2ExternalClanResultPage"); break;
            case "CLAN_INFO": Main.ChangeScene("ClanV2ExternalClanPage"); break;
            case "LIST_OF_CLANS": Main.ChangeScene("ClanV2MyClan_ListOfClans"); break;
            case "CLAN_JOIN" when IsLeader: AskToMerge(); break;
            case "CLAN_JOIN": AskToJoin(); break;
            case "INVITE_REJECT": Ask("clan_invite_reject_alert", "CLAN_INVITE_REJECT_ALERT"); break;
            case "CLAN_REPORT": Ask("clan_report_alert", "CLAN_REPORT_ALERT"); break;
        }
    }

    /// <summary>Shows a message box with the text of this key. Its OK button calls the method with the attribute [OnOk(callback)].</summary>
    static void Ask(string text, string callback = "") => Main.AlertDraw("", Lang.Get(text), true, true, callback);

    static void AskToJoin()
    {
        switch (ViewedClan["join_mode"].Int)
        {
            case 2: Ask("clan_join_alert", "CLAN_JOIN"); break;
            case 0 or 1 when IsInvited: Ask("clan_invite_accept_alert", "CLAN_INVITE_ACCEPT_ALERT"); break;
            case 1 when HasRequested: Ask("clan_request_revoke_alert", "CLAN_JOIN_REVOKE"); break;
            case 1: Ask("clan_request_alert", "CLAN_JOIN"); break;
        }
    }

    void AskToMerge()
    {
        var requestingClan = ViewedClan["merge_recv"].Int;
        var isTheirs = requestingClan >= 1 && requestingClan != OwnClan["id"].Int;
        switch (action)
        {
            case ButtonAction.MergeSent: Ask("clan_merge_alert_sent"); break;
            case ButtonAction.MergeDisabled: Ask("clan_merge_alert_disabled"); break;
            case ButtonAction.MergePending: Ask(isTheirs ? "clan_merge_alert_pending" : "clan_merge_alert_pending_myclan"); break;
            case ButtonAction.MergeRevoke: Ask("clan_merge_alert_revoke", "clan_merge_alert_revoke"); break;
            default:
                if (Main.myData["clanid"].Int == ViewedClan["id"].Int) Ask("clan_merge_same_clan_alert");
                else if (OwnClan["members"].Count + ViewedClan["members"].Count > ClanV2Helper.maxClanMembers) Ask("clan_merge_too_many_members");
                else ShowMerge("clan_merge_request", OwnClan, ViewedClan);
                break;
        }
    }

    /// <summary>
    /// Opens the page for merging two clans. "state" is "clan_merge_request" for making an offer, or "clan_merge_response" for answering one.
    /// </summary>
    public static void ShowMerge(string state, JsonValue requestingClan, JsonValue requestedClan) => TutorialV2.Show(new TutorialV2DefaultData
    {
        id = "clan_merge",
        character = "ADVISOR_TALK",
        extraData = new() { ["no"] = true, ["state"] = state, ["clan1"] = requestingClan, ["clan2"] = requestedClan },
    }, false);

    /// <summary>Sends a command about the viewed clan, and disables all buttons until the server replies.</summary>
    static void Send(Action<int> command)
    {
        ClanV2Helper.LockButtons();
        command(ViewedClan["id"].Int);
    }

    [OnOk("CLAN_JOIN")]
    void OnClanJoinAlertCallback()
    {
        var mode = ViewedClan["join_mode"].Int;
        Send(clan =>
        {
            if (mode == 2) ConnectionManager.SendClanJoin(clan);
            else if (mode == 1) ConnectionManager.SendClanRequest(clan);
        });
    }

    [OnOk("CLAN_INVITE_ACCEPT_ALERT")]
    void OnClanInviteAcceptAlertCallback() => Send(ConnectionManager.SendClanInviteAccept);
    [OnOk("CLAN_INVITE_REJECT_ALERT")]
    void OnClanInviteRejectAlertCallback() => Send(ConnectionManager.SendClanInviteReject);
    [OnOk("CLAN_JOIN_REVOKE")]
    void OnClanJoinRevokeAlertCallback() => Send(_ => ConnectionManager.SendClanRequestRevoke());
    [OnOk("CLAN_REPORT_ALERT")]
    void OnClanReportAlertCallback() => ConnectionManager.SendClanReport(ViewedClan["id"].Int);

    [OnOk("clan_merge_alert_revoke")]
    void OnRevokeMergeAlertHandler()
    {
        CLAN_JOIN.Get<Button>()!.Enabled = false;
        ClanV2Helper.SendClanMergeRevoke(ViewedClan["id"].Int);
    }
}
