using Vexillora.Client.Core;
using Vexillora.Client.Net;
using Vexillora.Client.Social;

namespace Vexillora.Tour;

/// <summary>
/// Checks that a screen which has been open for a while is redrawn when its data change. With the option "--rested At-rest", the game is left alone
/// for a minute before the screenshots "At-rest-…", after which the data change.
/// </summary>
static class ChangeStops
{
    public static void HomeChanges(Guide guide)
    {
        guide.ChangePlayer("""{"Trials":[],"Soldier":11,"Gold":1212480,"Ruby":5,"Streak":{"Days":27}}""");
        guide.CollectRewards();
        guide.TakeScreenshot("At-rest-home", 2);
        guide.RunTestOrder("""{"do":"player","set":{"Gold":77,"Ruby":12345,"Soldier":12}}""");
        guide.WaitUntil("less gold", () => Main.myData["gold"] == 77);
        guide.TakeScreenshot("Home-poorer", 1);
        guide.PointAt("play");
        guide.TakeScreenshot("Home-pointed-at");
        guide.PointAt("");
        guide.TakeScreenshot("Home-left");
        guide.Resize(.7f);
        guide.TakeScreenshot("Home-small");
        guide.Resize(1 / .7f);
        guide.TakeScreenshot("Home-large");
    }

    public static void ChatChanges(Guide guide)
    {
        guide.OpenHome();
        Main.myData["scores"]["season_best"] = 60000;
        if (!guide.Open("CommunityScene")) return;
        ConnectionManager.loginAuth = "EMAIL"; // as if the player had registered
        ChatHub.instance!.ReDrawRoom(ChatHub.instance.actRoom);
        Talk(guide, 1);
        guide.TakeScreenshot("At-rest-chat", 2);
        Talk(guide, 2);
        guide.TakeScreenshot("Chat-answered", 1);
        ConnectionManager.loginAuth = "GUID";
    }

    static void Talk(Guide guide, int number) => guide.ReceiveMessage($$"""
        {"type":"chatmessage","roomtype":1,"message":{"msgid":{{2000000000 + number}},"message":"Good evening, for the {{number}}. time!","username":"Rowena","userid":5001,"msgtime":{{DateTimeOffset.UtcNow.ToUnixTimeSeconds()}} } }
        """);
}
