namespace Vexillora.Client.Clans;

/// <summary>
/// Page of the advisor pop-up for merging two clans. It shows both clans and the result of the merger. One clan's leader uses it to make the
/// offer, the other clan's leader to answer it.
/// </summary>
[AdvisorPage("clan_merge")]
public sealed class ClanMergeContent : Component, ContentExtraDataBase
{
    /// <summary>Rank of a clan's leader.</summary>
    const int LeaderRank = 3;

    /// <summary>
    /// Distance in layout units by which a seam on the merged clan's banner moves up and down while the player waits for the server.
    /// </summary>
    const float StitchDistance = 112;

    JsonValue extraData = JsonValue.Missing;
    Element clan1Page = null!, clan2Page = null!, clanMergedPage = null!;
    Button OkButton = null!, RejectButton = null!;

    JsonValue RequestingClan => extraData["clan1"];
    JsonValue RequestedClan => extraData["clan2"];

    public void InitFromJson(JsonValue json) => extraData = json;

    protected override void FirstFrame() => Draw();

    public void Draw()
    {
        ClearButtons();
        RejectButton.Node.SetText("label", Lang.Get("friend_request_reject"));
        DrawClanPage(RequestingClan, clan1Page);
        DrawClanPage(RequestedClan, clan2Page);
        DrawClanPage(CreateMergedClan(), clanMergedPage);
        var isAnswer = extraData["state"] == "clan_merge_response";
        RejectButton.Node.SetActive(isAnswer);
        if (isAnswer)
        {
            Ask("clan_merge_receive_message", OnAcceptMergeOkClick);
            RejectButton.OnClick(OnRejectMergeOkClick);
        }
        else if (extraData["state"] == "clan_merge_request") Ask("clan_merge_initiate_message", OnRequestMergeOkClick);
    }

    /// <summary>
    /// Creates the data of the clan that the merger would result in. It gets its name, coat of arms and language from the clan that makes the
    /// offer.
    /// </summary>
    JsonValue CreateMergedClan()
    {
        var merged = new JsonValue();
        foreach (var member in (string[])["name", "shield", "langid"]) merged[member] = RequestingClan[member];
        merged["members"] = JsonValue.Array([.. RequestingClan["members"], .. RequestedClan["members"]]);
        merged["gold_total"] = RequestingClan["gold_total"].Double + RequestedClan["gold_total"].Double;
        merged["founded"] = Math.Min(RequestingClan["founded"].Long, RequestedClan["founded"].Long);
        return merged;
    }

    void DrawClanPage(JsonValue clan, Element page)
    {
        page.SetText("clan name", clan["name"].Text);
        page.SetText("clan members", $"{clan["members"].Count()}/{ClanV2Helper.maxClanMembers}");
        page.Need<ClanShield>("ClanShield").Draw(clan["shield"].Text);
        page.Need<Flags>("Flags").Draw(Lang.langIds.ElementAtOrDefault(clan["langid"].Int) ?? "");
        page.SetText("gold total", CoopUtil.FormatNumbers((decimal)Math.Clamp(clan["gold_total"].Double, 0, 1e15)));
        page.SetText("regtime", CoopUtil.GetTimeFromEpoch(clan["founded"].Long).Year.ToString());
        var isMerged = page == clanMergedPage;
        ShowLeader(page, "rank3", isMerged ? RequestingClan : clan);
        page.Show("rank2", isMerged);
        if (isMerged) ShowLeader(page, "rank2", RequestedClan);
    }

    /// <summary>Shows the name of a clan's leader on a part of the page. "elementName" is the name of this part, such as "rank3".</summary>
    static void ShowLeader(Element page, string elementName, JsonValue clan)
    {
        var leader = clan["members"].FirstOrDefault(member => member["rank"].Int == LeaderRank);
        if (leader is not null) page.SetText(elementName + "/label", leader["name"].Text);
    }

    void Ask(string textKey, Action then) => TutorialV2.AskToConfirm(OkButton, textKey, then);

    static void SetMessage(string textKey) => TutorialV2.SetMessage(Lang.Get(textKey), true);

    /// <summary>Removes the actions of the buttons for accepting and declining the merger, so that further clicks do nothing.</summary>
    void ClearButtons()
    {
        OkButton.OnClick(() => { });
        RejectButton.OnClick(() => { });
    }

    void OnRequestMergeOkClick() => Ask("clan_merge_request_alert", OnRequestMergeAlertHandler);

    [OnOk("clan_merge_request_alert")]
    void OnRequestMergeAlertHandler()
    {
        ClanV2Helper.SendClanMergeRequest(RequestedClan["id"].Int);
        CoopUtil.DisableButtons();
    }

    void OnClanMergeRequestSuccess()
    {
        CoopUtil.ReEnableButtons();
        Ask("clan_merge_request_success_alert", OnClanMergeRequestFinished);
    }

    /// <summary>Closes the advisor pop-up, which contains this page, after the player has seen that his offer was sent.</summary>
    static void OnClanMergeRequestFinished() => TutorialV2.Hide(false);

    void OnAcceptMergeOkClick() => Ask("clan_merge_accept_msg", OnAcceptMergeHandler);

    void OnAcceptMergeHandler()
    {
        ClanV2Helper.SendClanMergeAccept(RequestingClan["id"].Int);
        SetMessage("clan_merge_accept_wait_msg");
        ClearButtons();
        var stitches = clanMergedPage.Need<Element>("Stitches");
        stitches.SetActive(true);
        stitches.ShiftY = -StitchDistance;
        stitches.MoveTo(0, StitchDistance, 1.6).With(Ease.InOutSine).Loop(-1, swinging: true);
    }

    void OnClanMergeAcceptSuccess()
    {
        SetMessage("clan_merge_accept_rdy_msg");
        ClearButtons();
        clanMergedPage.Show("Stitches", false);
        clanMergedPage.ScaleTo(1.06f, .4).With(Ease.OutBack);
        Particles.Play(clanMergedPage, "confetti");
        TutorialV2.RunAfter(5, () =>
        {
            TutorialV2.Hide(false);
            Main.ChangeScene("HomeScene");
        });
    }

    void OnRejectMergeOkClick()
    {
        SetMessage("clan_merge_reject_msg");
        ClanV2Helper.SendClanMergeReject(RequestingClan["id"].Int);
        ClearButtons();
        TutorialV2.RunAfter(3, () => TutorialV2.Hide(false));
    }

    /// <summary>Does nothing, because the page closes by itself after the player has declined.</summary>
    void OnClanMergeRejectSuccess() { }

    /// <summary>Closes the advisor pop-up, which contains this page, after the server has refused the merger.</summary>
    void OnClanMergeRefused() => TutorialV2.Hide(false);
}
