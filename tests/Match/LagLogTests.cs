/*
 * Plays a whole match against a real server and checks the log of network delays: it is kept in
 * the settings when the match ends and reaches the server once the player has left, provided that
 * the player's flags select her.
 */
namespace Vexillora.Match.Tests;

public class LagLogTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Selected_players_send_the_network_delays_of_a_match_once(bool isPicked)
    {
        using var session = new GameSession();
        // The flag is set before the match begins, so that it covers the match from its first
        // message.
        if (isPicked) session.RunTestOrder("""{"do":"player","userid":$me,"set":{"Flags":512}}""");
        session.RunTestOrder("""{"do":"match","userid":$me,"gametype":33,"script":"WAR"}""");
        session.WaitUntil(() => session.World.ActiveScene.Name == "GameEngineV2Scene", "the match");
        session.Play(() => GameSession.Game is { state: "END", phase: "RESULTS" });
        Assert.Equal(isPicked, Storage.Settings.Has("GameLagLog"));
        session.Click("CloseResults");
        session.WaitUntil(() => session.World.ActiveScene.Name != "GameEngineV2Scene", "home");
        // Further visits to the home screen must not send the log a second time.
        foreach (var scene in new[] { "HomeScene", "WaitingScene", "HomeScene" })
        {
            session.World.Load(scene);
            session.Wait(1);
        }

        Assert.False(Storage.Settings.Has("GameLagLog"));
        var logs = session.RunTestOrder("""{"do":"logs"}""")["logs"]!.AsArray().Select(log => log!["report"]!).Where(report => (string?)report["type"] == "gamelaglog").ToList();
        Assert.Equal(isPicked ? 1 : 0, logs.Count);
        if (!isPicked) return;
        var list = logs[0]["list"]!.AsArray();
        Assert.True(list.Count > 30);
        // The list opens with a message from the server, whose delay is zero.
        Assert.Equal((0f, "backend"), ((float)list[0]!["lag"]!, (string)list[0]!["sender"]!));
        // Phases may end before their time, but no message comes much too late.
        Assert.All(list, item => Assert.True((float)item!["lag"]! < 1.5, item.ToString()));
        // Answers are listed too, besides what the server sends.
        Assert.Contains(list, item => (string?)item!["action"] == "answer");
    }
}
