using static Vexillora.Client.Net.ConnectionManager;

namespace Vexillora.Net.Tests;

/// <summary>Tests the JSON text of the client's commands, without their message numbers.</summary>
public class CommandTests
{
    static readonly (Action Send, string Text)[] table =
    [
        (() => SelectVXGameArea(17), """{"type":"action","action":"select","value":17}"""),
        (() => SendVXGameAnswer(2), """{"type":"action","action":"answer","value":2,"keyboard":false}"""),
        (() => SendVXGameGuess(0, true), """{"type":"action","action":"guess","value":0,"keyboard":true}"""),
        (SendVXLeaveCommand, """{"type":"action","action":"leave","value":0}"""),
        (SendVXCloseCommand, """{"type":"action","action":"close","value":0}"""),
        (SendVXCloseWaitCommand, """{"type":"command","command":"cancelwait","value":0}"""),
        (SendGameRangBooster, """{"type":"booster","booster":"rang","value":0}"""),
        (() => SendCoopGameWingsBooster(9), """{"type":"booster","booster":"wings","value":9}"""),
        (() => SendEmoteMsg(""), """{"type":"message","value":0,"message":""}"""),
        (() => SendQuestionRate("good", 4), """{"type":"action","action":"qrate","message":"good","value":4}"""),
        (SendMassGameLeave, """{"type":"action","action":"leave"}"""),
        (() => SendCoopGameAnswer(3), """{"type":"action","action":"answer","answer":3}"""),

        (() => SendStartGame(Main.GAMETYPES.DUEL_PRACTICE, "", 1, 0, "HU"), """{"type":"command","command":"startgame","gametype":43,"state":"","practice":1,"index":0,"mapid":"HU","tutorial":true}"""),
        (() => SendStartGame(Main.GAMETYPES.ONBOARDING, "", 1, 0, ""), """{"type":"command","command":"startgame","gametype":99,"state":"","practice":1,"index":0,"mapid":"","tutorial":false}"""),
        (() => SendCreateMassGame("a", "b", "c", "d", "START", true, "HU", true, 5, 6, 7, "e", "f", 8), """{"type":"command","command":"massgame_create","p1name":"a","p2name":"b","p1skin":"c","p2skin":"d","p1cols":"e","p2cols":"f","state":"START","host":true,"soloid":8,"mapid":"HU","robots":30,"private_questions":true,"public_questions":5,"listweight":6,"themes":7,"difficulty":0}"""),
        (() => SendCreateRoom(32, "HU", 3, true, false, true, ""), """{"type":"command","command":"room_create","gametype":32,"mapid":"HU","themes":3,"private_questions":true,"lord":false,"edu_questions":"","season_qlist":true}"""),
        (() => SendRoomEnter(" 01ab"), """{"type":"command","command":"room_enter","code":" 01ab"}"""),
        (() => SendRoomKick(5), """{"type":"command","command":"room_kick","userid":5}"""),
        (() => SendTournamentStart(7), """{"type":"command","command":"tournament_start","tourid":7}"""),
        (() => SendTournamentJoinCode("77"), """{"type":"command","command":"tournament_join","code":"77"}"""),
        (() => SendRanklist("rl_season", 99), """{"type":"command","command":"ranklist","ranklist":"rl_season","langid":99}"""),

        (SendFriendListUpdate, """{"type":"command","command":"friend_list","update":"online"}"""),
        (() => SendDeleteFoe(4), """{"type":"command","command":"foe_del","userid":4}"""),
        (() => SendFriendMessages(4, 5, 6), """{"type":"command","command":"friend_get_messages","friendid":4,"limit":5,"start":6}"""),
        (() => SendFriendDeleteArchive(4), """{"type":"command","command":"friend_del_archives","msgid":4}"""),
        (() => SendChatEnter(2, 91), """{"type":"command","command":"chat_enter","roomtype":2,"lastseen":91}"""),
        (() => SendTournamentMessage("Szép \"volt\"\n"), """{"type":"command","command":"tournament_message","message":"Szép \"volt\"\n"}"""),
        (() => SendPlayerProfile([12, 7, 12]), """{"type":"command","command":"profiles","profiles":[12,7,12]}"""),
        (() => SendPlayerProfile([]), """{"type":"command","command":"profiles","profiles":[]}"""),
        (() => SendProfileReport(3, false, true, false, false, ""), """{"type":"command","command":"report_user","userid":3,"reason1":false,"reason2":true,"reason3":false,"reason4":false,"comment":""}"""),

        (() => SendModifyClan("Őrök", "", 2, 5, "0020304050607"), """{"type":"command","command":"clan_modify","name":"Őrök","intro":"","join_mode":2,"join_level":5,"shield":20304050607,"langid":2}"""),
        (SendClanMerge, """{"type":"command","command":"clan_merge_search","name":"","join_mode":0,"join_level":0,"langid":0}"""),
        (() => SendClanInviteReject(55), """{"type":"command","command":"clan_invite_reject","userid":55}"""),
        (() => SendDestroyClan(8), """{"type":"command","command":"clan_destroy","userid":4321,"clanid":8,"langid":2}"""),
        (() => SendClanExchange("half"), """{"type":"command","command":"clan_exchange","booster":"half","amount":0}"""),
        (() => ClanSetFlag("merge_disabled", true), """{"type":"command","command":"clan_setflag","flag":"merge_disabled","state":true}"""),

        (() => SendSkipQuestionTest(6, true), """{"type":"command","command":"qtest_skip","daily":true,"qid":6}"""),
        (SendLoadSeasonQListGQ, """{"type":"command","command":"season_qlist_question","qtype":2}"""),
        (() => SendSaveNewPrivateQuestion(JsonValue.Parse("""{"type":"action","theme":3,"qid":1}""")), """{"type":"command","qid":1,"command":"qpriv_save"}"""),

        (() => SendExchangeForTopicExclusion("4", "7"), """{"type":"command","command":"exchange","booster":"theme_exclusion","themeid":4,"days":7}"""),
        (SendDailyOfferOpened, """{"type":"command","command":"dailyoffer_opened","id":0,"reject":false}"""),
        (() => SendDailySeasonOffer(3), """{"type":"command","command":"savepoints","offer":3}"""),
        (() => SendSavePoints(3, 2, true), """{"type":"command","command":"savepoints","offer":3,"index":2,"force_booster":true}"""),
        (() => ConnV2.Send(new SaveLoginstreak()), """{"type":"command","command":"loginstreak_save","offer":1}"""),

        (Wq5r_DailyGoldTest_5_pro, """{"type":"command","command":"wq5r","wq5r":"reward","reward":"DAILYGOLD","info":"5","description":"gold:3000","data":"","message":"pro"}"""),
        (Wq5r_QuestRewardTest, """{"type":"command","command":"wq5r","wq5r":"reward","reward":"QUEST","info":"rewardedvideo10k","description":"gold:100,emerald:2,sapphire:2,ruby:2","data":"{\"title\":\"ttt\",\"description\":\"ddd\",\"target\":10000}"}"""),
    ];

    [Fact]
    public void Commands_have_the_expected_JSON_text()
    {
        using var player = new Player();
        Lang.langId = "hu";
        Main.myData = new JsonValue { ["userid"] = 4321 };
        var sent = new List<string>();
        Log.Sink = line => { if (line.StartsWith("WebSocket.Send string: ")) sent.Add(line[23..line.LastIndexOf(",\"msgnum\"", StringComparison.Ordinal)] + "}"); };
        foreach (var (send, _) in table) send();
        Assert.Equal(table.Select(row => row.Text), sent);
        Main.myData = JsonValue.Missing;
    }

    [Fact]
    public void A_command_with_invalid_values_is_not_sent()
    {
        using var player = new Player();
        Assert.Throws<FormatException>(() => SendCreateClan("a", "b", 1, 1, "shield"));
        Assert.Throws<FormatException>(() => SendExchangeForTopicExclusion("4", ""));
        Assert.DoesNotContain("WebSocket", player.Trace);
    }

    [Fact]
    public void The_log_of_an_interrupted_match_is_sent_once()
    {
        using var player = new Player();
        Storage.Settings.Set("pauselog_connid", 31);
        SavePauseLogPlayerPrefs(7, "WAR", 2, 1, "MCQANSWER", "");
        SendPauseLog();
        DeletePauseLogPlayerPrefs();
        SendPauseLog();
        Assert.Contains("""{"type":"pauselog","connid":31,"gameid":7,"state":"WAR","round":2,"turn":1,"phase":"MCQANSWER","emulator":false,"info":"","msgnum":""", player.Trace);
        Assert.Contains("""{"type":"pauselog","connid":0,"gameid":0,"state":"","round":0,"turn":0,"phase":"","emulator":false,"info":"","msgnum":""", player.Trace);

        connectionConfigJson = JsonValue.Missing;
        SendAdTrack("AdInitStart", "");
        Assert.DoesNotContain("adtrack", player.Trace);
    }
}
