namespace Vexillora.Core.Tests;

public class CoopUtilTests : ClientTest
{
    [Fact]
    public void Levels_and_crowns_depend_on_points()
    {
        Assert.Equal([1, 1, 2, 14, 15, 25], new[] { 0, 1999, 2000, 156999, 157000, 200000 }.Select(CoopUtil.GetSeasonLevel));
        Assert.Equal([0, 0, 1, 7], new[] { -5, 199999, 200000, 2400000 }.Select(CoopUtil.GetClanLevel));
        Assert.Equal(["s0", "s1", "g6", "g7"], new long[] { 249999, 250000, 999999999, 1000000000 }.Select(CoopUtil.GetClanCrown));
        Assert.Equal(["s0", "s1", "g1", "g7"], new[] { 4, 9, 1999, 100000 }.Select(CoopUtil.GetPlayerCrown));
    }

    [Fact]
    public void Times_and_numbers_are_formatted()
    {
        Assert.Equal(["1 d 1 h 1 min ", "", "2 min "], new long[] { 90061, 59, 120 }.Select(CoopUtil.FormatRemaining2));
        Assert.Equal(["1 h ", "59 s ", "", "3 d "], new[] { 3661, 59.9f, 0, 3 * 86400 }.Select(CoopUtil.FormatRemainingShort));
        Assert.Equal(["0", "999", "1 000", "1 234 567"], new decimal[] { 0, 999, 1000, 1234567 }.Select(CoopUtil.FormatNumbers));

        var now = CoopUtil.GetEpochTimeNow();
        Assert.Equal((10, 0, 0, 10), (CoopUtil.GetTimeDiff(now + 10), CoopUtil.GetTimeDiff(now - 10), CoopUtil.GetTimeDiffTo((int)now + 10), CoopUtil.GetTimeDiffTo((int)now - 10)));
        Assert.True(CoopUtil.GetTimeDiffToDate(CoopUtil.GetTimeFromEpoch(now - 10)) < 0);

        Main.myData = JsonValue.Parse("""{"week_close":2419200,"scores":{"season_id":173},"stats":{"ranked_coop_2star":2,"ranked_duel_skull":1,"friendly_long":4,"practice":8}}""");
        Assert.Equal((3, 604800, 3024000), (CoopUtil.GetActWeekNum(), CoopUtil.GetSeasonStart(), CoopUtil.GetSeasonEnd()));
        Assert.Equal((3, 15), (CoopUtil.GetGameCount(false), CoopUtil.GetGameCount(true)));
    }

    [Fact]
    public void Texts_are_shown_in_the_current_language()
    {
        Main.ChangeScene("MaintenanceScene");
        Wait(.5);
        Assert.Contains("Try again", Texts);
        Lang.langId = "de";
        Assert.Contains("Erneut versuchen", Texts);
        Lang.langId = "hu";
        Assert.Equal(("Piac", "missing: no_such_text"), (Lang.Get("area_market"), Lang.Get("no_such_text")));
        Assert.Equal(("Market", null, null), (Lang.Get("area_market", "xe"), Lang.Get("area_market", "nl"), Lang.Get("no_such_text", "xe")));
        Assert.Equal(("us", "", 17, 2), (Lang.GetLangIdString(17), Lang.GetLangIdString(18), Lang.GetLangIdIndex("us"), Lang.GetLangIdIndex()));
        Lang.langId = "xa";
        Assert.Equal("Market", Lang.Get("area_market"));
        Lang.langId = "nl";
        Assert.Equal("missing: nl", Lang.Get("area_market"));
        foreach (var (device, language) in new[] { ("de", "de"), ("nl", "de"), ("pt", "br"), ("ar", "xe"), ("en", "xe"), ("hr", "rs") })
        {
            Lang.DeviceLanguage = device;
            Assert.Equal(language, Lang.langIds[Lang.GetSystemLanguageIndex()]);
        }
    }

    [Fact]
    public void Closing_the_client_unlocks_the_buttons()
    {
        CoopUtil.DisableButtons();
        Main.End();
        Assert.False(CoopUtil.IsLocked);
    }
}
