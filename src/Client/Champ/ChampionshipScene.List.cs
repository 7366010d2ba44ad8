namespace Vexillora.Client.Champ;

/// <summary>Part of the tournament screen: the list of tournaments, and the page that describes a tournament before the player joins it.</summary>
public sealed partial class ChampionshipScene
{
    /// <summary>Seconds for moving a tournament's row into the list when it opens for registration.</summary>
    const double AnnouncementSeconds = .7;

    /// <summary>Id of the tournament on the page "PREVIEW", which describes it.</summary>
    public int tournament_id;

    /// <summary>
    /// Id of the mass duel (between two large teams) that the page "MASSGAME_PREVIEW" describes. The second field is a copy for the page's join
    /// button.
    /// </summary>
    public int massgame_id, massgameTournament_id;

    /// <summary>Code for joining the mass duel that the page "MASSGAME_PREVIEW" describes; empty until players can join.</summary>
    public string massgameCode = "";

    /// <summary>Id of the tournament that was clicked last.</summary>
    int selectedItem;

    /// <summary>Id of the first tournament in the list that is open for registration; 0 for none.</summary>
    int openTournamentId;

    /// <summary>Whether a tournament consists of mass duels (two large teams).</summary>
    static bool IsMassgame(JsonValue record) => record["tournament"] == "mass" || record["gametype"].Int == Tournament.DuelMassgame;

    /// <summary>Whether a tournament in the list consists of mass duels (between two large teams) in the player's language.</summary>
    static bool IsMassgameRow(JsonValue record) => record["lang"].Int == Main.myData["langid"].Int && IsMassgame(record);

    void OnListFill(int index, Element row)
    {
        var record = list[index];
        var isMass = IsMassgameRow(record);
        var state = record["state"].Text;
        row.Show("Normal_item", !isMass);
        row.Show("Massgame_item", isMass);
        var body = row.Need<Element>(isMass ? "Massgame_item" : "Normal_item");
        row.Name = record["id"].Text;
        row.GetOrAdd<Button>().OnClick(() => OnRowClick(index));

        body.Show("SELECT", record["id"].Int == selectedItem);
        body.Show("SUN", index == 0);
        body.SetText("name", Tournament.GetTitle(record));
        body.Need<Flags>("Flags").Draw(Tournament.GetFlag(record));
        var map = isMass ? Tournament.GetMapLanguage(record) : Tournament.GetMap(record); // a mass duel is fought on the map of its language
        body.Need<Art>("Map/Land").Data = Tournament.GetMapArtwork(map);
        body.Show("Map/half", !isMass && map is not ("fantasy" or "random"));
        body.Need<Flags>("Map/half").Draw(map);
        body.Need<Icon>("GameType").IconName = isMass ? "rules/duel_massgame" : Tournament.GetRuleIcon(record);

        var time = body.Need<TimeCoundown>("TimeCountdown");
        time.Node.SetActive(!isMass || state != "open");
        var isNext = index == 0 && !isMass;
        time.bgGreen.SetActive(isNext && state == "open");
        time.bgRed.SetActive(isMass || isNext && state != "open");
        time.bgBrown.SetActive(!isMass && !isNext);
        var next = state switch { "wait" => "open", "open" => "start", _ => "next" };
        time.targetTime = CoopUtil.GetTimeFromEpoch(record[next].Long);
        if (isMass) return;

        var isVip = record["dragon_order"].Bool;
        var isOnList = record["qlistid"].Int >= 1;
        body.Show("BG", !isVip && !isOnList);
        body.Show("BG_VIP", isVip && !isOnList);
        body.Show("BG_QLIST", !isVip && isOnList);
        body.Show("BG_QLIST_VIP", isVip && isOnList);
    }

    /// <summary>Plays a horn and animates the first row when another tournament opens for registration.</summary>
    void AnnounceOpenTournament()
    {
        var previousId = openTournamentId;
        openTournamentId = Main.tournamentsData["tournaments"].FirstOrDefault(record => record["state"] == "open")?["id"].Int ?? 0;
        var hasOpened = openTournamentId != 0 && openTournamentId != previousId;
        if (!IsShown || !hasOpened) return; // not while the screen is being created
        var isFirstRow = actPage == "MAIN" && list.FirstOrDefault()?["id"].Int == openTournamentId;
        if (!isFirstRow) return;
        SoundManager.Play(SoundManager.instance.hornSound);
        if (Scroll.RowFor(0) is not { } row) return;
        row.ShiftY = 60;
        row.MoveTo(0, 0, AnnouncementSeconds).With(Ease.OutBack);
    }

    /// <summary>Highlights the row of a tournament.</summary>
    void Select(JsonValue record)
    {
        selectedItem = record["id"].Int;
        Scroll.Refresh();
        SoundManager.Play(SoundManager.instance.clickListSound);
    }

    /// <summary>Opens a tournament or a mass duel in the list.</summary>
    void OnRowClick(int index)
    {
        if (IsMassgameRow(list[index])) OnMassgameListItemClick(index);
        else OnListItemClick(index);
    }

    void OnListItemClick(int index) => Open(list[index], "PREVIEW", ref tournament_id);

    void OnMassgameListItemClick(int index) => Open(list[index], "MASSGAME_PREVIEW", ref massgame_id);

    /// <summary>
    /// Opens the page that describes a tournament, and stores its id in "shownId". If the player has joined it, opens the page with its matches and
    /// players instead.
    /// </summary>
    void Open(JsonValue record, string preview, ref int shownId)
    {
        Select(record);
        if (Own.Exists && record["id"] == Own["id"])
        {
            DrawPage(OwnPage, true);
            return;
        }
        shownId = record["id"].Int;
        DrawPage(preview, false);
        AnimateHeader(preview);
    }

    /// <summary>
    /// Animates the tournament's header on a page that has just opened: "PREVIEW", or "MASSGAME_PREVIEW" for mass duels (two large teams).
    /// </summary>
    void AnimateHeader(string page)
    {
        var header = FindPage(page).Need<Element>("HEADER");
        header.ScaleX = .1f;
        header.ScaleTo(1, 1, .35).With(Ease.OutCubic);
        SoundManager.Play(SoundManager.instance.roundBarSound);
    }

    void DrawPreviewPage(JsonValue record)
    {
        tournament_id = record["id"].Int;
        var page = FindPage("PREVIEW");
        page.Need<TournamentHeader>("HEADER").Draw(record);
        page.Need<TournamentProperties>("PROPERTIES").Draw(record, record["rounds"].Text);
        for (var rank = 1; rank <= 4; rank++)
        {
            var prize = record["reward" + rank].Text;
            var kind = ((string[])["ruby", "sapphire", "emerald"]).FirstOrDefault(prize.Contains, "gold");
            var value = ((string[])["gold:", "emerald:", "sapphire:", "ruby:"]).Aggregate(prize, (text, word) => text.Replace(word, ""));
            var card = page.Need<Card>("Card" + rank).SetType(kind).SetValue(value);
            card.DrawFrontSide();
            page.Need<TopBadge>(rank.ToString()).Draw(rank);
            if (rank == 4) card.Node.Parent!.SetActive(value != "");
        }

        var check = CheckJoinRequrements(record);
        var isVip = CoopUtil.GetTimeDiff(Main.myData["vip_expire"].Long) > 0;
        var join = OPEN.Need<Element>("JOIN_BTN");
        join.Need<Text>("btnlabel").SetKey("champ_join_btn");
        join.SetActive(check is "GOLD" or "OK");
        join.GetOrAdd<Button>().Enabled = isVip || check != "GOLD";
        var fee = join.Need<Text>("Text1");
        fee.Value = isVip ? "0" : CoopUtil.FormatNumbers(record["entry_fee"].Long);
        var feeColor = check == "GOLD" ? "danger" : "ink";
        fee.Color = isVip ? "success-20" : feeColor;
        OPEN.SetText("needed", check switch
        {
            "MIN_POINTS" => Lang.Get("champ_needs_points").With("#c", CoopUtil.FormatNumbers(record["min_points"].Long)),
            "WOLF_ORDER" => Lang.Get("champ_needs_account"),
            "DRAGON_ORDER" => Lang.Get("champ_needs_dragon"),
            _ => "",
        });

        var isOpen = record["state"] == "open";
        OPEN.SetActive(isOpen);
        code.SetActive(!isOpen);
        listPanel.SetActive(!isOpen);
        if (!isOpen) return;
        StartCountdown(OPEN.Need<TimeCoundown>("TimeCountdown"), record["start"], true);
        OPEN.Need<Text>("Label").SetKey("champ_info_1");
        DrawToggleMenu("reset");
        DrawToggleMenu("preview_open");
    }

    /// <summary>Shows the page that describes a mass duel (two large teams).</summary>
    void DrawMassgamePreviewPage(JsonValue record)
    {
        massgame_id = record["id"].Int;
        massgameTournament_id = record["id"].Int;
        code.SetActive(true);
        var page = FindPage("MASSGAME_PREVIEW");
        var isOpen = record["state"] == "open";
        page.Need<TournamentHeader>("HEADER").Draw(record);
        page.Need<TournamentProperties>("PROPERTIES").Draw(record, record["rounds"].Text);
        page.Show("GameType/Rule", false);
        page.Show("GameType/45", true); // shows armies in place of the usual icon
        page.SetText("DESC/desc_text", Tournament.Translate(record["qlistdesc"].Text));
        page.Show("DESC", record["qlistdesc"].Text != "");
        massgameCode = isOpen ? record["code"].Text : "";
        var time = page.Need<TimeCoundown>("TimeCountdown");
        StartCountdown(time, record["open"], false);
        time.Node.SetActive(!isOpen);
        var join = page.Need<Element>("JOIN_BTN").GetOrAdd<Button>();
        join.Enabled = isOpen;
        join.OnClick(record["tournament"] == "mass" ? JoinAutoMassGameCode : JoinDuelMassgameTounament);
    }

    static void StartCountdown(TimeCoundown countdown, JsonValue end, bool isGreen)
    {
        countdown.Node.SetActive(true);
        countdown.targetTime = CoopUtil.GetTimeFromEpoch(end.Long);
        countdown.bgGreen.SetActive(isGreen);
        countdown.bgRed.SetActive(!isGreen);
        countdown.bgBrown.SetActive(false);
    }
}
