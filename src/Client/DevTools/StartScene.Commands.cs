namespace Vexillora.Client.DevTools;

/// <summary>Part of StartScene (the developer panel) that runs the commands of its buttons.</summary>
public sealed partial class StartScene
{
    // Contents of the test rewards, as "kind:amount". The cards "save1" to "save5" replace a weak match of the day with a better one, or restore a
    // lost login streak. "rang", "build" and "wings" are boosters for matches: a hint for guessing a number, a tower, and an attack on any area.
    const string SaveBoosters = "save1:1,save2:1,save3:1,save4:1,save5:1";
    const string Treasure = SaveBoosters + ",emerald:10,sapphire:10,ruby:10,gold:1000000";
    const string LevelReward = "emerald:1,sapphire:1,ruby:1,rang:1,build:1,wings:1," + SaveBoosters;

    const string SampleMessage = "The masons have mended the northern gate. Bring your own ladder.";

    const uint TestBundleVersion = 3;

    /// <summary>Buttons of the developer panel, in groups. The name of a button is also the command that it runs.</summary>
    static readonly (string Name, string[] Ids)[] groups =
    [
        ("Matches", ["short_start", "long_start", "coop_start", "duel_start", "islands", "V2 Mass", "V2 Mass Join Code", "TOURNAMENT"]),
        ("Server", ["LIVE", "TEST", "WEBSOCKET", "copy", "copy_ios", "reset_optional_quests", "clan_recommend", "DISABLE_ADSYSTEM", "LOGINSTREAK", "LOGOUT"]),
        ("Rewards",
        [
            "DAILY_REWARD", "DAILYGOLD_3", "DAILYGOLD_5", "DAILYGOLD_7", "DAILYGOLD_3_PRO", "DAILYGOLD_5_PRO", "DAILYGOLD_7_PRO",
            "QUEST", "QUEST_CUSTOM", "QUEST_WOLFORDER", "BEFRIEND", "WEEKCHANGE", "SAVE_BOOSTER_USED", "SAVE_BOOSTER_COMPLETE",
            "GENERAL_QUESTS_DONE", "LIBRARY", "MESSAGE", "tutorial_reward_test", "RATING", "LVLUP", "LVLUP10", "LVLUP14",
        ]),
        ("Notices",
        [
            "QUEST-OPTIONAL-AVAILABLE",
            "QUEST-GROUP-START-0", "QUEST-GROUP-START-1", "QUEST-GROUP-START-2", "QUEST-GROUP-START-3", "QUEST-GROUP-START-4",
            "QUEST-GROUP-CLOSE-1", "QUEST-GROUP-CLOSE-2", "QUEST-GROUP-CLOSE-3", "QUEST-GROUP-CLOSE-4", "QUEST-GROUP-CLOSE-5",
            "DAILY_SEVEN_STARS", "DAILY_SEVEN_COMPLETE", "DAILY_SEVEN_GAMES", "FIRST_TIME_RANKLIST",
        ]),
        ("Windows", ["WolforderAlert", "alert_dialog", "tutorialv2", "tutorialv2_2", "notif", "reqinterstitial", "reqrewarded", "ASSETBUNDLE"]),
        ("Pages", ["champ", "barrack", "ACCOUNT_MANAGEMENT", "PROFILEV2", "BARRACKV2", "miniquiz", "SavePoints", "Ranklist_tutorial"]),
    ];

    /// <summary>Game types that each button can start, in the order practice, ranked, friendly. The key is the button's name.</summary>
    static readonly Dictionary<string, int[]> games = new()
    {
        ["short_start"] = [33, 31, 32], ["long_start"] = [23, 21, 22], ["coop_start"] = [13, 11, 12], ["duel_start"] = [43, 41, 42],
    };

    /// <summary>
    /// Stages at which the developer panel can start a match; empty for the beginning. "AREAS" distributes free land, and "REST" what is left of it
    /// in a long match. "WAR" is the time of attacks ("WAR/RUIN" on a map with ruins), "DRAW" a tie-break.
    /// </summary>
    static readonly string[] states = ["", "AREAS", "REST", "WAR", "DRAW", "WAR/RUIN"];

    static readonly Dictionary<string, Action> commands = new()
    {
        ["islands"] = ConnectionManager.SendStartIslands,
        ["reset_optional_quests"] = () => ConnV2.SendJson(JsonValue.Parse("""{"type":"command","command":"reset_optional_quests"}""")),
        ["TOURNAMENT"] = ConnectionManager.SendStartTournamentTest,
        ["DAILY_REWARD"] = ConnectionManager.Wq5r_DailyRewardTest,
        ["DAILYGOLD_3"] = ConnectionManager.Wq5r_DailyGoldTest_3,
        ["DAILYGOLD_5"] = ConnectionManager.Wq5r_DailyGoldTest_5,
        ["DAILYGOLD_7"] = ConnectionManager.Wq5r_DailyGoldTest_7,
        ["DAILYGOLD_3_PRO"] = ConnectionManager.Wq5r_DailyGoldTest_3_pro,
        ["DAILYGOLD_5_PRO"] = ConnectionManager.Wq5r_DailyGoldTest_5_pro,
        ["DAILYGOLD_7_PRO"] = ConnectionManager.Wq5r_DailyGoldTest_7_pro,
        ["QUEST"] = ConnectionManager.Wq5r_QuestRewardTest,
        ["QUEST_CUSTOM"] = ConnectionManager.Wq5r_QuestCustomRewardTest,
        ["QUEST_WOLFORDER"] = ConnectionManager.Wq5r_QuestWolforderRewardTest,
        ["BEFRIEND"] = ConnectionManager.Wq5r_BeFriendTest,
        ["LOGINSTREAK"] = () => ConnV2.Send(new LoginstreakWq5r()),
        ["clan_recommend"] = () => ConnV2.Send(new FakeVip { wq5r = "clan_recommend" }),
        ["DISABLE_ADSYSTEM"] = () => ConnV2.Send(new FakeVip { wq5r = "disable_adsystem" }),
        ["WEEKCHANGE"] = () => RequestReward("WEEKCHANGE", "999,10", SaveBoosters),
        ["DAILY_SEVEN_STARS"] = () => RequestReward("DAILY_SEVEN_STARS", "tutorial"),
        ["DAILY_SEVEN_COMPLETE"] = () => RequestReward("DAILY_SEVEN_COMPLETE", "tutorial"),
        ["FIRST_TIME_RANKLIST"] = () => RequestReward("FIRST_TIME_RANKLIST", "tutorial"),
        ["DAILY_SEVEN_GAMES"] = () => RequestReward("DAILY_SEVEN_GAMES", "tutorial", ""),
        ["SAVE_BOOSTER_USED"] = () => RequestReward("SAVE_BOOSTER_USED"),
        ["SAVE_BOOSTER_COMPLETE"] = () => RequestReward("SAVE_BOOSTER_COMPLETE", "", SaveBoosters),
        ["GENERAL_QUESTS_DONE"] = () => RequestReward("GENERAL_QUESTS_DONE", "", Treasure),
        ["LIBRARY"] = () => RequestReward("LIBRARY", "250", Treasure),
        ["MESSAGE"] = () => RequestReward("MESSAGE", message: SampleMessage),
        ["tutorial_reward_test"] = () => RequestReward(
            "TUTORIAL_REWARD_TEST", "info1,info2,info3", SaveBoosters + ",emerald:1,sapphire:1,ruby:1,gold:100", "TUTORIAL_REWARD_TEST üzenet"),

        ["RATING"] = () => ShowReward("""{"type":"reward","reward":"RATING"}"""),
        ["LVLUP"] = () => AnnounceLevel("2000,0"),
        ["LVLUP10"] = () => AnnounceLevel("54000,0"),
        ["LVLUP14"] = () => AnnounceLevel("132000,0"),
        ["notif"] = () => LocalNotificationsManager.instance.SendTestNotification(),
        ["WolforderAlert"] = Main.DrawWolforderAlertWindow,
        ["alert_dialog"] = () => Main.AlertDraw("Alert Test", "This is a test alert dialog.", true, true, "NOT_ENOUGH_GOLD_FOR_EXCHANGE"),
        ["tutorialv2"] = () => TutorialV2.Show(new TutorialV2DefaultData(), false),
        ["tutorialv2_2"] = () => TutorialV2.Show(new TutorialV2DefaultData { character = "dark_lord", message = "dark_lord szövegel" }, false),
        ["ASSETBUNDLE"] = () => AssetBundleManager.Instance.LoadAndInstantiate(
            new Uri(new Uri(ServerVisit.ConfigAddress), "/bundles").ToString(), "uiprefabs", "TestUIWindow",
            World.Current.ActiveScene.Root, true, TestBundleVersion),
        ["LOGOUT"] = Main.Logout,

        ["champ"] = () => Main.ChangeScene("ChampionshipScene"),
        ["barrack"] = () => Main.ChangeScene("BarrackV2_castle"),
        ["ACCOUNT_MANAGEMENT"] = () => Main.ChangeScene("AccountManagement"),
        ["PROFILEV2"] = () => Main.ChangeScene("AccountManagement"),
        ["BARRACKV2"] = () => Main.ChangeScene("BarrackV2_soldier"),
        ["miniquiz"] = () => Main.ChangeScene("Library_mini_quiz"),
        ["SavePoints"] = () => Main.ChangeScene("SavePointsScene"),
        ["Ranklist_tutorial"] = () => Main.ChangeScene("RanklistScene_tutorial"),
    };

    /// <summary>Asks the server for a test reward.</summary>
    /// <param name="reward">Kind of reward, such as "LIBRARY" or "WEEKCHANGE".</param>
    /// <param name="info">Detail that this kind of reward needs, such as the player's place in a ranking list.</param>
    /// <param name="goods">What the player gets, such as "gold:100"; by default, some gems and cards.</param>
    /// <param name="message">Text that is shown to the player with the reward.</param>
    static void RequestReward(string reward, string info = "", string? goods = null, string message = "")
    {
        var record = new FakeVip { wq5r = "reward", reward = reward, info = info, message = message };
        if (goods is not null) record.description = goods;
        ConnV2.Send(record);
    }

    static void ShowReward(string reward)
    {
        Main.rewardData = JsonValue.Parse(reward);
        Main.ChangeScene("HomeScene");
    }

    /// <summary>Shows the reward for a new soldier level, as if the player had just reached it.</summary>
    /// <param name="info">Season points that the level requires, such as "54000,0". The second number isn't used here.</param>
    static void AnnounceLevel(string info)
    {
        var reward = new JsonValue { ["type"] = "reward", ["reward"] = "LEVELUP", ["info"] = info, ["description"] = LevelReward };
        ShowReward(reward.ToString());
    }

    /// <summary>Selected stage at which a test match starts; empty for the normal beginning.</summary>
    string ChosenState => states[stateCombo.SelectedIndex];
    string ChosenMap => mapCombo.Options[mapCombo.SelectedIndex];

    void OnClick(string id)
    {
        if (games.TryGetValue(id, out var gameTypes))
        {
            var type = (Main.GAMETYPES)gameTypes[typeCombo.SelectedIndex];
            ConnectionManager.SendStartGame(type, ChosenState, 1, (indexCombo.SelectedIndex + 1) % 4, ChosenMap);
        }
        else if (id.StartsWith("QUEST-")) RequestReward(id);
        else if (commands.TryGetValue(id, out var command)) command();
        else RunWithSettings(id);
    }

    /// <summary>Runs a command that isn't in <see cref="commands"/>. "id" is the name of its button, such as "copy".</summary>
    void RunWithSettings(string id)
    {
        switch (id)
        {
            case "V2 Mass":
                ConnectionManager.SendCreateMassGame("Gésák", "Ninják", "SAMU0000", "SAMU0100",
                    ChosenState, v2MassHost.Toggle.IsOn, ChosenMap, false, 0, 50, 0, "", "", 0);
                break;
            case "V2 Mass Join Code": ConnectionManager.SendJoinCodeMassGame(v2MassCode.Value); break;
            case "LIVE": SwitchTo("server_address"); break;
            case "TEST": SwitchTo("tester_address"); break;
            case "WEBSOCKET": _ = TestWebSocket(); break;
            case "copy": Copy(copy_Input); break;
            case "copy_ios": Copy(copy_Input_ios); break;
            default: OnAdClick(id); break;
        }
    }

    partial void OnAdClick(string id);

    static void Copy(TextField field)
    {
        Clipboard.Text = field.Value;
        Main.AlertDraw("", "vágólapra másolva:\n" + field.Value, true, false, "");
    }

    /// <summary>
    /// Connects to the server whose address is in the configuration under "key": "server_address" for the normal server, "tester_address" for a test
    /// server.
    /// </summary>
    static void SwitchTo(string key)
    {
        ConnectionManager.conn_reason = "DEV-TEST-SWITCH";
        ConnectionManager.server_address = Configuration[key].Text;
        ConnectionManager.Close();
        Main.clientStateText = ConnectionManager.server_address; // shown on the waiting screen
        Main.LoadScene("WaitingScene");
    }
}
