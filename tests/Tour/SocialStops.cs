using Vexillora.Client.Core;
using Vexillora.Client.Net;
using Vexillora.Client.Social;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the chat and of player profiles.</summary>
static class SocialStops
{
    public static void Community(Guide guide)
    {
        guide.OpenHome();
        Main.myData["scores"]["season_best"] = 60000; // changed only in the client, because the server would give rewards for so many points
        if (!guide.Open("CommunityScene")) return;
        guide.TakeScreenshot("Community-guest", 2);
        guide.Click("FRIENDS");
        guide.TakeScreenshot("Community-alone");
        guide.Click("MESSAGES");
        ConnectionManager.loginAuth = "EMAIL"; // as if the player had registered
        Meet(guide);
        ChatHub.instance!.ReDrawRoom(ChatHub.instance.actRoom);
        Talk(guide);
        guide.TakeScreenshot("Community", 1.5);
        guide.Click(IsQuestion, "a message");
        guide.TakeScreenshot("Community-menu");
        guide.Click("roomTitle"); // a click beside the menu closes it
        guide.Click("INVITES");
        guide.TakeScreenshot("Community-invites");
        guide.Click("FRIENDS");
        guide.TakeScreenshot("Community-friends");
        guide.Click("MESSAGES");
        ChatHub.instance.OnRoomClick(ChatHub.ROOM.PREDEF);
        guide.TakeScreenshot("Community-sentences");
        ChatHub.instance.OnRoomClick(ChatHub.ROOM.ARCHIVES);
        guide.TakeScreenshot("Community-kept", 1.5);
        ConnectionManager.loginAuth = "GUID";
    }

    /// <summary>Takes screenshots of other players' profiles, which open over the current screen.</summary>
    public static void Player(Guide guide)
    {
        guide.OpenHome();
        foreach (var (number, id) in ((int[])[104, 350, 777]).Index())
        {
            ProfileV2_external.externalUserId = id;
            Main.ChangeScene("ProfileV2_external");
            guide.WaitUntil("the profile", () => guide.IsOpen("nameSign"));
            guide.TakeScreenshot($"Player-{number + 1}", 1.6);
            if (number == 2)
            {
                guide.Click("REPORT");
                guide.TakeScreenshot("Player-report");
                guide.Click("closeBtn");
            }
            guide.Click("backBtn");
            guide.WaitUntil("home", () => guide.IsOpen("fm"));
        }
    }

    public static void Profile(Guide guide)
    {
        guide.OpenHome();
        ConnectionManager.loginAuth = "EMAIL";
        Main.myData["soldier"] = 12;
        Main.myData["answerpowers"] = JsonValue.Parse("[61,80,25,47,92,0,100,33,58,71,12]");
        foreach (var (rule, count) in new[] { ("short", 31), ("long", 12), ("coop", 4), ("duel", 120) })
            foreach (var result in (string[])["2star", "1star", "0star", "skull"]) Main.myData["stats"][$"ranked_{rule}_{result}"] = count;
        ProfileV2_my.startPage = 0;
        if (!guide.Open("ProfileV2_my")) return;
        guide.TakeScreenshot("Profile", 1.5);
        foreach (var page in (string[])["DEVELOPMENT", "DAILY_RESULT", "TOPICS", "GAME_LOG"])
        {
            guide.Click(page);
            guide.TakeScreenshot("Profile-" + page, 1.2);
            if (page != "TOPICS") continue;
            guide.Click("STAT4");
            guide.TakeScreenshot("Profile-for-how-long");
        }
        Fight(guide);
        guide.TakeScreenshot("Profile-one-battle");
        (Main.myData["vip_expire"], Main.myData["excluded_theme"]) = (4102444800, 5);
        Fight(guide);
        guide.TakeScreenshot("Profile-battles");
        guide.Click("TOPICS");
        guide.TakeScreenshot("Profile-without-a-topic");
        guide.Click("DEVELOPMENT");
        guide.TakeScreenshot("Profile-member", 2);
        ConnectionManager.loginAuth = "GUID";
    }

    /// <summary>Takes screenshots of the season's progress, for an advancing player and for one in the highest league.</summary>
    public static void Season(Guide guide)
    {
        guide.OpenHome();
        var (me, scores) = (Main.myData, Main.myData["scores"]);
        (me["soldier"], me["flags64"]) = (11, 128);
        foreach (var (name, value) in new[]
        {
            ("season_points", "61200"), ("daily_season_points", "3110"), ("daily_season_history", "[920,610,0,480,1100,0,0]"), ("daily_season_scores", "[102,101,0,99,102,0,0]"),
            ("daily_season_gtypes", "[31,21,0,11,42,0,0]"), ("daily_season_saves", "1"), ("weekly_season_history", "[3500,6400,0,1200,4700,0,0]"), ("daily_short_games", "30"),
        }) scores[name] = JsonValue.Parse(value);
        Main.startGameType = "ranked";
        guide.Open("StartSelectGameScene");
        guide.TakeScreenshot("Season", 1.5);
        scores["season_points"] = 150000;
        Main.BroadcastToAll("OnMyDataChanged", me);
        guide.TakeScreenshot("Season-legend", 1);
    }

    static void Fight(Guide guide)
    {
        var now = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        string Seat(int id, string name, int points, int score) => $$"""{"userid":{{id}},"name":"{{name}}","soldier":{{id % 20 + 3}},"langid":{{id % 9 + 1}},"game_points":{{points}},"daily_score":{{score}}}""";
        var games = new[] { (31, "HU"), (21, "FANTASY"), (41, "DE"), (11, "FR"), (31, "WD"), (41, "PL") }.Select((game, i) => $$"""
            {"start_time":{{now - 400 - i * 9000}},"mapid":"{{game.Item2}}","gametype":{{game.Item1}},"p1":{{Seat(Guide.Me, "Rowena", 2400, 2)}},"p2":{{Seat(5002, "Jean-Baptiste de la Tour", 1800, i % 2)}},"p3":{{Seat(3, "", 200, -1)}} }
            """);
        guide.ReceiveMessage($$"""{"type":"mygames","games":[{{string.Join(',', games)}}]}""");
    }

    static bool IsQuestion(Element element) => element is Text text && text.Value.StartsWith("Who knows");

    static void Meet(Guide guide)
    {
        var now = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        guide.ReceiveMessage($$"""
        {"type":"friend_list","friends":[
          {"id":5001,"name":"Rowena","online":true,"unread":true,"last_message_time":{{now - 90}},"soldier":17,"vip_expire":4102444800},
          {"id":5002,"name":"Barnabás","online":true,"unread":false,"last_message_time":{{now - 4000}},"soldier":9},
          {"id":5003,"name":"Jean-Baptiste de la Tour","online":false,"unread":false,"last_message_time":{{now - 90000}},"soldier":12},
          {"id":5004,"name":"Łucja","online":false,"unread":false,"last_message_time":0,"soldier":3}],
         "invites":[{"id":5005,"name":"Мирослава","online":true,"code":"11112222","soldier":5}],
         "pending":[{"id":5006,"name":"Otto","code":"33334444","soldier":5},{"id":0,"name":"","code":"55556666"}],
         "foes":[{"id":5007,"name":"Grumbold","soldier":8}]}
        """);
    }

    static void Talk(Guide guide)
    {
        (string Name, int Id, string Text, int Vip)[] lines =
        [
            ("Rowena", 5001, "Good evening! Is anybody up for a long war?", 1),
            ("Barnabás", 5002, "Give me five minutes. My castle is on fire and the cat sits on the only bucket. When that is over I shall want my three fields in the north back, all of them, before the sun goes down.", 0),
            ("Otto", 5006, "No <b>markup</b> in what players write: https://vexillora.example/addresses/that-nobody-would-type/but-everybody-pastes/into-a-chat/without-a-thought-for-its-lines", 0),
            ("Me", Guide.Me, "I’m in!", 0),
            ("Rowena", 5001, "مرحبا، هل نلعب مرة أخرى؟", 1),
            ("Łucja", 5004, "Who knows when the bridge of Mostar was built?", 0),
            ("Me", Guide.Me, "1566. I lost two castles to that question, and I will never, ever forget it again. Ask me anything about bridges.", 0),
        ];
        var now = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        foreach (var (at, line) in lines.Index())
            guide.ReceiveMessage($$"""{"type":"chatmessage","roomtype":1,"message":{"msgid":{{2000000000 + at}},"message":"{{line.Text}}","username":"{{line.Name}}","userid":{{line.Id}},"msgtime":{{now - 700 + at * 110}},"vip_expire":{{line.Vip * 4102444800}} } }""");
    }
}
