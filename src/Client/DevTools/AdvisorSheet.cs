/*
 * Fills a list with a button for each sample page, and opens the page with its sample data on a
 * click. Open() first puts the sample reward into the static Main.rewardData, and for the clan
 * recommendation also a clan into Main.clanRecommendData. Only then does it call TutorialV2,
 * through ShowReward() for most rewards and through Show() for soldier levels and pages without a
 * reward. One more button has no sample: it switches to the home screen and puts test items there.
 */
namespace Vexillora.Client.DevTools;

/// <summary>Developer screen that opens pages of the advisor, the character who speaks to the player, with sample data.</summary>
[DeveloperScreen]
public sealed class AdvisorSheet : Component
{
    /// <summary>Sample data of a clan, in the server's format.</summary>
    const string Wolves = """{"id":5,"name":"Wolves of the North","shield":"0102030030100","langid":1,"gold_total":812000,"gold_best":900000,"founded":1600000000,"points":48200,"intro":"We play every evening and laugh a lot.","members":[{"name":"Rowena","rank":3},{"name":"Aldric","rank":1}]}""";
    /// <summary>
    /// Lacks "gold_best", "points" and "intro", which the other clan has, so the merge pages also
    /// get a clan with absent fields. Both texts are inserted unquoted into the samples below and
    /// must therefore stay complete JSON objects.
    /// </summary>
    const string Dragons = """{"id":6,"name":"Dragon Riders","shield":"0301020080300","langid":2,"gold_total":512000,"founded":1500000000,"members":[{"name":"Boróka","rank":3},{"name":"Gergő","rank":1},{"name":"Máté","rank":0}]}""";

    /// <summary>
    /// Pages of the advisor pop-up, each with sample data as JSON: "Reward" for pages that announce a reward, "Extra" for others.
    /// </summary>
    static readonly (string Page, string Reward, string Extra)[] samples =
    [
        ("befriend", """{"reward":"BEFRIEND","info":"101,Rowena"}""", ""),
        ("system_message", """{"reward":"MESSAGE","message":"The bridge is open again."}""", ""),
        ("quest", """{"reward":"QUEST","info":"collect100stars","data":"{\"target\":100}","description":"gold:20000,half:2"}""", ""),
        ("quest_wolforder", """{"reward":"QUEST","info":"wolforder","description":"gold:20000,emerald:5"}""", ""),
        ("dailygold", """{"reward":"DAILYGOLD","info":"3","description":"gold:2000"}""", ""),
        ("daily_offer", """{"reward":"DAILYOFFER","info":"vexillora.daily","description":"half:3,answ:3"}""", ""),
        ("cardreward", """{"reward":"CARDREWARD","info":"7","description":"emerald:3"}""", ""),
        ("cardreward ", """{"reward":"CARDREWARD","info":"","description":"gold:3000,half:1,aver:1,gold:5000","data":"{\"rewards\":[{\"reward\":\"DAILYGOLD\",\"info\":\"3\",\"data\":\"\",\"description\":\"gold:3000\"},{\"reward\":\"QUEST\",\"info\":\"play10\",\"data\":\"{\\\"target\\\": 10}\",\"description\":\"half:1,aver:1\"},{\"reward\":\"QUEST\",\"info\":\"collect100stars\",\"data\":\"{\\\"target\\\": 100}\",\"description\":\"gold:5000\"}]}"}""", ""),
        ("legendbonus", """{"reward":"LEGENDBONUS","info":"140000,150000,1","description":"gold:10000,save1:1"}""", ""),
        ("soldier_normal_upgrade", """{"reward":"LEVELUP","info":"54000,54000","description":"gold:5000"}""", ""),
        ("soldier_normal_upgrade  ", """{"reward":"LEVELUP","info":"9000,0","description":"gold:2000,build:1,save1:1,gold:3000,gold:3000,save1:1,answ:2,rang:2","data":"{\"rewards\":[{\"reward\":\"LEVELUP\",\"info\":\"9000,0\",\"data\":\"\",\"description\":\"gold:2000,build:1,save1:1\"},{\"reward\":\"DAILYGOLD\",\"info\":\"5\",\"data\":\"\",\"description\":\"gold:3000\"},{\"reward\":\"QUEST\",\"info\":\"logindays10\",\"data\":\"{\\\"target\\\": 10}\",\"description\":\"gold:3000\"},{\"reward\":\"QUEST\",\"info\":\"get7stars\",\"data\":\"{\\\"target\\\": 7}\",\"description\":\"save1:1\"},{\"reward\":\"QUEST\",\"info\":\"questionboost\",\"data\":\"{\\\"target\\\": 5}\",\"description\":\"answ:2,rang:2\"}]}"}""", ""),
        ("soldier_normal_upgrade ", """{"reward":"LEVELUP","info":"132000,132000","description":"gold:9000,ruby:2"}""", ""),
        ("daily_seven_stars", """{"reward":"DAILY_SEVEN_STARS","info":"tutorial"}""", ""),
        ("daily_seven_games", """{"reward":"DAILY_SEVEN_GAMES","info":"tutorial"}""", ""),
        ("daily_seven_complete", """{"reward":"DAILY_SEVEN_COMPLETE","info":"tutorial"}""", ""),
        ("first_time_ranklist", """{"reward":"FIRST_TIME_RANKLIST","info":"tutorial"}""", ""),
        ("video_ad", """{"reward":"VIDEOAD","description":"half:1"}""", ""),
        ("tutorial_reward_test", """{"reward":"TUTORIAL_REWARD_TEST","message":"Hello!","info":"first,second,third","description":"gold:100"}""", ""),
        ("savepoints_success", "", """{"oldPoints":4200,"newPoints":4900,"resultCardType":"save1","resultCardValue":"1"}"""),
        ("clan_merge", "", $$"""{"no":true,"state":"clan_merge_request","clan1":{{Wolves}},"clan2":{{Dragons}}}"""),
        ("clan_merge ", "", $$"""{"no":true,"state":"clan_merge_response","clan1":{{Wolves}},"clan2":{{Dragons}}}"""),
        ("join_clan", "", ""),
        ("loginstreak_offer_content", "", ""),
        ("market_daily_offer", "", """{"no":true}"""),
        ("optional_quest_reset", "", """{"no":true}"""),
        ("alert_dialog", "", """{"no":true,"ok":true,"callbackId":""}"""),
        ("go_to_home", "", ""),
    ];

    Element Pages = null!;

    /// <summary>
    /// The page name is both the button's label and the key by which Open() finds the sample. Names
    /// in the samples must therefore differ, which is why variants of one page end in one or two
    /// spaces: the search would only ever find the first of two equal names.
    /// </summary>
    protected override void Created() => Pages.Fill<string>("opener", [.. samples.Select(sample => sample.Page), "PutTestScrollItems"], (button, page) =>
    {
        // Turns the spaces at the end into visible digits, so that the variants' buttons have
        // different names: "cardreward " becomes "cardreward2", and "soldier_normal_upgrade  "
        // becomes "soldier_normal_upgrade22".
        button.Name = page.Replace(' ', '2');
        button.SetText("Text", page);
        // The click passes on the page name with its spaces, not the button's changed name, which
        // Open() wouldn't find in the samples.
        button.GetOrAdd<Button>().OnClick(() => Open(page));
    });

    /// <summary>
    /// Expects the exact name of a sample, spaces included, or "PutTestScrollItems". For another
    /// name the search would give a tuple of nulls, which the comparisons with "" don't catch.
    /// </summary>
    static void Open(string page)
    {
        if (page == "PutTestScrollItems")
        {
            Main.ChangeScene("HomeScene");
            // The sequence belongs to Main's node instead of this screen's, so it doesn't depend
            // on the screen that is being left. The wait gives the home scene time to appear
            // before the items are put into it.
            World.Current.Tweens.Start(Main.instance.Node, new Sequence().Wait(1).Call(HomeTiles.PutTestScrollItems));
            return;
        }
        var (_, reward, extra) = Array.Find(samples, sample => sample.Page == page);
        // Also assigned if the sample has no reward: "Missing" then replaces the data that the
        // previously opened page left in this static field.
        Main.rewardData = reward == "" ? JsonValue.Missing : JsonValue.Parse(reward);
        if (page == "join_clan") Main.clanRecommendData = JsonValue.Parse(Wolves);
        // ShowReward() announces a new soldier level only on the home screen, so the pages for soldier levels are opened below instead.
        if (reward != "" && !page.StartsWith("soldier", StringComparison.Ordinal))
        {
            // Takes no argument, so the reward has to be in Main.rewardData before this call.
            TutorialV2.ShowReward();
            return;
        }
        // Trimming leads all variants to the same page: "clan_merge " gets the id "clan_merge",
        // and differs only in its message and data. Soldier levels arrive here with empty extra
        // data, as their sample is in Main.rewardData.
        TutorialV2.Show(new TutorialV2DefaultData
        {
            id = page.Trim(),
            character = "ADVISOR_TALK",
            message = page,
            extraData = extra == "" ? JsonValue.Missing : JsonValue.Parse(extra),
        }, false);
    }
}
