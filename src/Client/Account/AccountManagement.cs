namespace Vexillora.Client.Account;

/// <summary>
/// The one screen on which players open, enter and look after their account. A word of state chooses one of its pages;
/// below them stand the languages, for an account has a soldier in each language that was played.
/// </summary>
public sealed class AccountManagement : Component, IAwaitsAnswer
{
    /// <summary>The open screen.</summary>
    public static AccountManagement? instance;

    /// <summary>What a state shows: a page by name and class, the title, and what else can be used meanwhile.</summary>
    sealed record View(string Page, Type Class, string Ribbon, bool AllLanguages, bool Navigation);

    static readonly Dictionary<string, View> views = new()
    {
        ["LOGGED_OUT"] = new("Logged Out", typeof(AccountManagement_LoggedOut), "acc_m_r_logged_out", true, false),
        ["GUID"] = new("Logged in GUID", typeof(AccountManagement_LoggedInGuid), "acc_m_r_logged_in_guid", true, true),
        ["GUID_SET_EMAIL_CODE"] = new("Logged in GUID Set email code", typeof(AccountManagement_LoggedInGuidSetEmailCode), "acc_m_r_guid_set_email_code", false, true),
        ["EMAIL_SET_FIRST_PASS"] = new("Logged in EMAIL Set first pass", typeof(AccountManagement_LoggedInEmailSetFirstPass), "acc_m_r_set_first_pass", false, false),
        ["EMAIL"] = new("Logged in EMAIL", typeof(AccountManagement_LoggedInEmail), "acc_m_r_logged_in_email", true, true),
        ["EMAIL_SET_NAME"] = new("Logged in EMAIL Set name", typeof(AccountManagement_LoggedInEmailSetName), "acc_m_r_set_name", false, false),
        ["EMAIL_SET_EMAIL"] = new("Logged in EMAIL Set email", typeof(AccountManagement_LoggedInEmailSetEmail), "acc_m_r_set_email", false, true),
        ["EMAIL_SET_EMAIL_CODE"] = new("Logged in EMAIL Set email code", typeof(AccountManagement_LoggedInEmailSetEmailCode), "acc_m_r_set_email_code", false, true),
        ["EMAIL_SET_PASSWORD"] = new("Logged in EMAIL Set password", typeof(AccountManagement_LoggedInEmailSetPassword), "acc_m_r_set_password", false, true),
        ["EMAIL_SET_SEX"] = new("Logged in EMAIL Set sex", typeof(AccountManagement_LoggedInEmailSetSex), "acc_m_r_set_sex", true, false),
        ["EMAIL_ACC_DEL_REQUEST"] = new("Logged in EMAIL Acc Delete Request", typeof(AccountManagement_LoggedInEmailAccDeleteRequest), "acc_m_r_logged_in_acc_del", false, true),
        ["EMAIL_ACC_DEL_VERIFY"] = new("Logged in EMAIL Acc Delete Verify", typeof(AccountManagement_LoggedInEmailAccDeleteVerify), "acc_m_r_logged_in_acc_del", false, true),
        ["HELP_CENTER"] = new("Help Center", typeof(AccountManagement_HelpCenter), "acc_m_r_help_center", true, false),
        ["HELP_CENTER_FORGOTTEN_EMAIL"] = new("Help Center Forgotten email", typeof(AccountManagement_HelpCenter_ForgottenEmail), "acc_m_r_hc_forgotten_em", true, false),
        ["HELP_CENTER_NEW_PASS"] = new("Help Center New Password", typeof(AccountManagement_HelpCenter_NewPassword), "acc_m_r_hc_new_pass", true, false),
        ["HELP_CENTER_CANCEL_EMAIL_CHANGE"] = new("Help Center Cancel email change", typeof(AccountManagement_HelpCenter_CancelEmailChange), "acc_m_r_hc_cancel_email_chg", true, false),
        ["FOS_TOS"] = new("Tos", typeof(AccountManagement_Tos), "tos_label_1", false, false),
    };

    public string state = "LOGGED_OUT";

    /// <summary>What the account needed last, and the address to which a code for it was sent.</summary>
    (string State, string Email) needed;

    /// <summary>The pages by their names.</summary>
    public readonly Dictionary<string, Element> pages = [];

    /// <summary>The language in the middle of the row, and the one that the screen opened with.</summary>
    public string actLangId = "", origLangId = "";

    Element? actLangBtn;
    Element Pages = null!;
    Text ribbonText = null!;
    Icon ribbonLoading = null!;
    Button backBtn = null!, homeBtn = null!;

    ScrollArea LangRow => Node.Need<ScrollArea>("Lang");
    IEnumerable<Element> LangButtons => LangRow.Elements;

    /// <summary>Only these may still choose their language: nobody is logged in.</summary>
    bool IsOutside => state == "LOGGED_OUT" || state.Contains("HELP_CENTER");

    protected override void Created()
    {
        instance = this;
        FillLanguages();
        ribbonLoading.SetActive(false);
        World.Tweens.Number(ribbonLoading, 0, 180, .7, t => ribbonLoading.Turn = t).With(Ease.InOutCubic).After(.3).Loop();
        foreach (var view in views.Values)
        {
            var page = GameClient.Layouts.Make(view.Class.Name);
            page.SetActive(false);
            page.Name = view.Page;
            pages[view.Page] = Pages.Add(page);
        }
        AccountManagement_helper.LoadMySoldiers();

        origLangId = Lang.langId != "" ? Lang.langId : Lang.langIds[Lang.GetSystemLanguageIndex()];
        LangClick(LangButton(origLangId).Get<Button>()!);
        GetState();
    }

    protected override void Destroyed()
    {
        if (instance == this) instance = null;
    }

    /// <summary>Finds out from the player's data what the account needs next, and shows that page.</summary>
    public void GetState()
    {
        needed = FindNeed();
        SwitchView(needed.State);
    }

    static (string State, string Email) FindNeed() => (ChooseState(), Main.myData["pending"]["email"].Text);

    static bool IsTermsAccepted => Storage.Settings.Text("tos") == "ok";

    static string ChooseState()
    {
        var data = Main.myData;
        if (data != null)
        {
            if (Main.HasFlag(Main.MyDataFlags64.UF_CHANGE_PASSWORD)) return "EMAIL_SET_FIRST_PASS";
            // Without the terms there is no way into the game; a code can wait until they are accepted.
            switch (IsTermsAccepted ? data["pending"]["reason"].Text : "")
            {
                case "UPGRADE": return "GUID_SET_EMAIL_CODE";
                case "DELETE": return "EMAIL_ACC_DEL_VERIFY";
                case "CHANGE": return "EMAIL_SET_EMAIL_CODE";
            }
            if (data["name"] == "" || ConnectionManager.loginAuth == "EMAIL" && data["name"].Text.Contains('#')) return "EMAIL_SET_NAME";
            if (data["sex"] == 0) return "EMAIL_SET_SEX";
        }
        var rank = AccountManagement_helper.GetMyAccountRank();
        if (rank == "loggedout") return "LOGGED_OUT";
        if (!IsTermsAccepted) return "FOS_TOS";
        return rank == "fox" ? "GUID" : "EMAIL";
    }

    public void SwitchView(string state)
    {
        Answered();
        this.state = state;
        AccLangChanged();
        views.TryGetValue(state, out var view);
        foreach (var (name, page) in pages)
            if (name != view?.Page) page.SetActive(false);
        if (view is null) return;
        if (state == "EMAIL_SET_SEX") AccountManagement_LoggedInEmailSetSex.process = "";

        var shown = pages[view.Page];
        var isNew = !shown.ActiveSelf;
        shown.SetActive(true);
        shown.Get<AccountPage>()!.Draw();
        if (isNew)
        {
            shown.Appear();
            // Newcomers have no use for a field; everybody else can write at once.
            if (state != "LOGGED_OUT") shown.GetAll<TextField>().FirstOrDefault(field => field is { Active: true, Usable: true })?.Focus();
        }
        if (view.AllLanguages) EnableLangButtons(); else DisableLangButtons();
        if (view.Navigation) EnableNavigation(); else DisableNavigation();
    }

    /// <summary>The language has changed, or the page.</summary>
    void AccLangChanged()
    {
        if (views.TryGetValue(state, out var view)) ribbonText.Value = Lang.Get(view.Ribbon);
        foreach (var logo in Node.GetAll<Logo>()) logo.Draw(Lang.langId);
    }

    public void OnHelpCenterClick() => SwitchView("HELP_CENTER");

    public void EnableLangButtons()
    {
        foreach (var button in LangButtons) button.Get<Button>()!.Usable = true;
    }

    public void DisableLangButtons()
    {
        foreach (var button in LangButtons) button.Get<Button>()!.Usable = button == actLangBtn;
    }

    public static void EnableNavigation() => SwitchNavigation(true);
    public static void DisableNavigation() => SwitchNavigation(false);

    static void SwitchNavigation(bool on)
    {
        foreach (var button in new[] { instance!.backBtn, instance.homeBtn })
        {
            button.Usable = on;
            button.Node.SetActive(on);
        }
    }

    /// <summary>A request was sent: everything waits for the answer, for 3 seconds at most.</summary>
    public void Waiting()
    {
        CoopUtil.DisableButtons();
        ribbonLoading.SetActive(true);
        CancelCall(nameof(Answered));
        CallLater(nameof(Answered), 3);
    }

    public bool IsWaiting => ribbonLoading.ActiveSelf;

    /// <summary>A refusal comes as a message box; what was typed can be mended at once.</summary>
    protected override void Frame()
    {
        if (IsWaiting && Main.actAlertDialog is { } refusal && refusal != null) Answered();
    }

    public void Answered()
    {
        if (!IsWaiting) return;
        CancelCall(nameof(Answered));
        ribbonLoading.SetActive(false);
        CoopUtil.ReEnableButtons();
    }

    Element LangButton(string id) => LangRow.Need<Element>(id);

    void FillLanguages()
    {
        var ids = Lang.langIds.Skip(1).ToList();
        // English stands in the middle until another one takes its place.
        ids.Remove("xe");
        ids.Insert(ids.Count / 2, "xe");
        LangRow.Fill("language", ids, (button, id) =>
        {
            button.Name = id;
            button.Need<Icon>("Flag").Picture = "flags/" + id;
        });
    }

    /// <summary>A language was chosen: before the login only texts change, after it another soldier enters.</summary>
    public void LangClick(Button pressed)
    {
        var button = (Element)pressed.Node;
        var id = button.Name;
        if (id == origLangId && actLangBtn is not null)
        {
            OnReturnToMainClick();
            return;
        }
        var isNew = id != actLangId;
        Center(button);
        Shake.FlashAndScale(button.Need<Element>("Image"));
        if (IsOutside)
        {
            Lang.langId = id;
            Storage.Settings.Set("langId", id);
            Main.BroadcastToAll("AccLangChanged");
            return;
        }
        if (!isNew) return;
        if (button.Need<Element>("LangAssets").ActiveSelf)
        {
            Lang.langId = id;
            Storage.Settings.Set("langId", id);
            Reconnect();
        }
        else
        {
            // Stored when the new soldier exists.
            Lang.langId = id;
            SwitchView("EMAIL_SET_SEX");
            AccountManagement_LoggedInEmailSetSex.process = "SWITCHLANG";
        }
    }

    static void Reconnect()
    {
        Main.LoadScene("WaitingScene");
        ConnectionManager.conn_reason = "LANG_SELECT";
        Main.ResetAll();
        Main.TraceLog("AccountManagement.LangClick: Restarting connection for lang change");
        ConnectionManager.fullRestart = true;
        ConnectionManager.Close();
    }

    /// <summary>Back to the language that the screen opened with, and to the page that fits the account.</summary>
    public void OnReturnToMainClick()
    {
        AccountManagement_helper.tempSexForNewLangVersionLogin = 0;
        if (origLangId != "")
        {
            Center(LangButton(origLangId));
            Lang.langId = origLangId;
            if (IsOutside) Storage.Settings.Set("langId", origLangId);
        }
        GetState();
    }

    /// <summary>The language changes places with the one in the middle of the row.</summary>
    void Center(Element button)
    {
        var current = actLangBtn ?? LangButton("xe");
        current.Show("High", false);
        var (from, to) = (button.Index, current.Index);
        button.MoveTo(to);
        current.MoveTo(from);
        button.Show("High", true);
        (actLangBtn, actLangId) = (button, button.Name);
    }

    /// <summary>The first question of the game, "Which language do you speak?", was answered.</summary>
    void LangSelectContentClosed()
    {
        Main.TraceLog("AccountManagement.LangSelectContentClosed");
        LangClick(LangButton(Lang.langId).Get<Button>()!);
    }

    /// <summary>
    /// A page that the player has opened himself stays, with what he has typed, unless the account needs something else now or
    /// has done what he asked for there.
    /// </summary>
    void OnMyDataChanged()
    {
        AccountManagement_helper.LoadMySoldiers();
        if (IsWaiting || state == needed.State || FindNeed() != needed) GetState();
        else if (state == "EMAIL_SET_SEX") Lang.langId = actLangId; // the present soldier's news have brought his own language
    }

    void OnMyAccountSoldiersData()
    {
        foreach (var button in LangButtons) ShowSoldier(button, false);
        foreach (var user in AccountManagement_helper.myAccountSoldiersData["users"])
        {
            if (LangRow.Find<Element>(Lang.GetLangIdString(user["langid"].Int)) is not { } button) continue;
            ShowSoldier(button, true);
            button.Show("ClanShield", user["clanshield"].Text != "");
            button.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(user["soldier"].Int);
            button.Need<ClanShield>("ClanShield").Draw(user["clanshield"].Text);
            button.Say("name", user["name"].Text);
            button.Say("gold", CoopUtil.FormatNumbers(user["gold"].Long));
            button.Show("dragon", CoopUtil.GetTimeDiff(user["vip_expire"].Long) > 0);
        }
        if (actLangBtn is not null) LangRow.JumpTo(actLangBtn); // with many soldiers the row is wider than the window
    }

    static void ShowSoldier(Element button, bool on)
    {
        button.Show("LangAssets", on);
        button.Show("Card", on);
    }

    /// <summary>Points the player at an element.</summary>
    public static void FlashAndScale(Element element) => Shake.FlashAndScale(element);

    /// <summary>Flashes an element red.</summary>
    public static void Flash(Element element)
    {
        const string motion = "Flash";
        element.World!.Tweens.Stop(motion);
        element.ColorTo(1.5, "danger").Flash(4).Id(motion).After(.5);
    }
}
