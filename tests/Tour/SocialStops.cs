using Vexillora.Client.Core;
using Vexillora.Client.Net;
using Vexillora.Client.Social;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Where players meet: the common room and everybody's pages.</summary>
static class SocialStops
{
    public static void Community(Guide guide)
    {
        guide.ComeHome();
        Main.myData["scores"]["season_best"] = 60000; // the server would reward such a leap
        if (!guide.Open("CommunityScene")) return;
        guide.Photograph("Community-guest", 2);
        ConnectionManager.loginAuth = "EMAIL"; // as if he had registered
        Meet(guide);
        ChatHub.instance!.ReDrawRoom(ChatHub.instance.actRoom);
        Talk(guide);
        guide.Photograph("Community", 1.5);
        guide.Click(IsQuestion, "a message");
        guide.Photograph("Community-menu");
        guide.Click(IsQuestion, "the same message");
        guide.Click("INVITES");
        guide.Photograph("Community-invites");
        guide.Click("FRIENDS");
        guide.Photograph("Community-friends");
        guide.Click("MESSAGES");
        ChatHub.instance.OnRoomClick(ChatHub.ROOM.PREDEF);
        guide.Photograph("Community-sentences");
        ChatHub.instance.OnRoomClick(ChatHub.ROOM.ARCHIVES);
        guide.Photograph("Community-kept", 1.5);
        ConnectionManager.loginAuth = "GUID";
    }

    static bool IsQuestion(Element element) => element is Text text && text.Value.StartsWith("Who knows");

    static void Meet(Guide guide)
    {
        var now = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        guide.Say($$"""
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
            ("Otto", 5006, "No <b>markup</b> in what players write.", 0),
            ("Me", Guide.Me, "I’m in!", 0),
            ("Rowena", 5001, "مرحبا، هل نلعب مرة أخرى؟", 1),
            ("Łucja", 5004, "Who knows when the bridge of Mostar was built?", 0),
            ("Me", Guide.Me, "1566. I lost two castles to that question, and I will never, ever forget it again. Ask me anything about bridges.", 0),
        ];
        var now = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        foreach (var (at, line) in lines.Index())
            guide.Say($$"""{"type":"chatmessage","roomtype":1,"message":{"msgid":{{2000000000 + at}},"message":"{{line.Text}}","username":"{{line.Name}}","userid":{{line.Id}},"msgtime":{{now - 700 + at * 110}},"vip_expire":{{line.Vip * 4102444800}} } }""");
    }
}
