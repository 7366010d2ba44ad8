namespace Vexillora.Client.Champ;

/// <summary>
/// Part of the tournament screen: the page for creating a tournament. Members of the Dragon Order (paying players) can do so once per season, or any
/// number of times if they are streamers.
/// </summary>
public sealed partial class ChampionshipScene
{
    /// <summary>Choices for the new tournament: kind of match ("SHORT", "LONG", "COOP" or "DUEL"), name of the map, and id of the language.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static string create_selectedRule = "", create_mapId = "", create_langId = "";

    /// <summary>Kinds of matches that the player can choose for his tournament, with their game type and the key of their text.</summary>
    static readonly Dictionary<string, (int GameType, string Key)> ruleChoices = new()
    {
        ["SHORT"] = (34, "Start_select_game_friendly_short"), ["LONG"] = (24, "Start_select_game_friendly_long"),
        ["COOP"] = (14, "Start_select_game__friendly_coop"), ["DUEL"] = (44, "Start_select_game_friendly_duel"),
    };

    static string DefaultName => Lang.Get("champ_create_name").With("$USER", Main.myData["name"].Text);

    public void DrawCreatePage()
    {
        var page = FindPage("CREATE");
        listPanel.SetActive(false);
        var label = Lang.Get("champ_floating_3").Replace('\n', ' ');
        RIBBON_TEXT.Value = label;
        page.SetText("BTN_CREATE/Text", label);
        page.Need<Text>("Title").SetKey("friendly_game_select_gametype");
        foreach (var (rule, choice) in ruleChoices)
        {
            page.Need<Text>($"RULES/{rule}/Text").SetKey(choice.Key);
            page.Show($"RULES/{rule}/SELECTED", rule == create_selectedRule);
        }
        var hasRule = ruleChoices.TryGetValue(create_selectedRule, out var chosen);
        page.Need<Element>("BTN_CREATE").GetOrAdd<Button>().Enabled = hasRule;

        var preview = new JsonValue
        {
            ["name"] = DefaultName, ["gametype"] = chosen.GameType, ["min_users"] = 24, ["max_users"] = 48,
            ["themes"] = ChampionshipStreamerSettings.Themes, ["private_questions"] = ChampionshipStreamerSettings.HasOwnQuestions ? 1 : 0,
        };
        (create_langId, create_mapId) = (Lang.langId, hasRule ? Tournament.GetMap(preview) : "");
        page.Need<TournamentHeader>("HEADER").Draw(preview, hasRule);
        page.Need<TournamentProperties>("PROPERTIES").Draw(preview, "4");
        page.Need<Text>("DRAGON/Text").SetKey("champ_create_dragon_text");
    }

    /// <summary>Selects the kind of match for the new tournament: "SHORT", "LONG", "COOP" or "DUEL".</summary>
    void OnCreateRuleSelect(string rule)
    {
        create_selectedRule = rule;
        DrawCreatePage();
        SoundManager.Play(SoundManager.instance.nailSound);
        FindPage("CREATE").Need<Element>("GameType/Rule").Appear(-14);
    }

    void OnCreateClick()
    {
        if (Main.HasFlag(Main.MyDataFlags64.UF_TOURNAMENT_VIP_USED)) Main.AlertDraw("", Lang.Get("champ_seasonal_tournaments_used"), true, false, "");
        else if (CoopUtil.GetTimeDiff(Main.myData["vip_expire"].Long) < 1)
        {
            ProfileV2_my.startPage = 1;
            Main.ChangeScene("ProfileV2_my");
        }
        else if (Main.streamer) DrawPage("STREAMER_SETTINGS", false);
        else AskToCreate();
    }

    /// <summary>
    /// Asks the player to confirm the creation of his tournament. Called after he has chosen its questions, which only streamers can do.
    /// </summary>
    public void OnStreamerSettingsPageClick() => AskToCreate();

    static void AskToCreate() => AskToConfirm("champ_create_sure", "CHAMP_CREATE_SURE");

    /// <summary>Sends the command that creates the tournament, and shows how a wax seal is pressed onto the page.</summary>
    [OnOk("CHAMP_CREATE_SURE")]
    void OnChampCreateAlertCallback()
    {
        ConnV2.Send(new CreateTournamentData
        {
            name = DefaultName,
            gametype = ruleChoices.TryGetValue(create_selectedRule, out var chosen) ? chosen.GameType : 44,
            difficulty = ChampionshipStreamerSettings.difficulty,
            private_questions = ChampionshipStreamerSettings.HasOwnQuestions,
            themes = ChampionshipStreamerSettings.Themes,
        });
        var seal = FindPage("CREATE").Need<Element>("seal");
        seal.SetActive(true);
        seal.Scale = 2.4f;
        seal.ScaleTo(1, .22).With(Ease.InQuad);
        CallLater(nameof(HideSeal), 1.4);
    }

    void HideSeal() => FindPage("CREATE").Show("seal", false);

    /// <summary>Creates a tournament with test data, for developers.</summary>
    void OnCreateFakeTournament() => Send(() => ConnV2.Send(new FakeCreateTournamentData()));

    void OnCreateTournament() => Send(() => ConnV2.Send(new CreateTournamentData()));
}
