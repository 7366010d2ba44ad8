namespace Vexillora.Areas.Tests.Social;

/// <summary>Tests that a player can pay with gold to get no questions on a topic.</summary>
public sealed class TopicTests
{
    [Fact]
    public void An_excluded_topic_costs_gold_once_and_is_never_asked()
    {
        const int Topic = 3, Matches = 2;
        using var session = new GameSession();
        session.RunTestOrder("""{"do":"player","userid":$me,"set":{"Trials":[],"Gold":100000,"Name":"Rowena"}}""");
        session.WaitUntil(() => Main.myData["name"] == "Rowena");
        ConnectionManager.loginAuth = "EMAIL"; // as if she had registered
        ProfileV2_my.startPage = 3;
        Main.ChangeScene("ProfileV2_my");
        session.Click("STAT" + Topic);
        session.Click("EXCLUSION_TIME/2");
        session.Click("OK_BTN");
        session.WaitUntil(() => Main.myData["excluded_theme"].Int == Topic);
        Assert.Equal(0, Main.myData["gold"].Int);

        HashSet<int> topics = [];
        for (var match = 0; match < Matches; match++)
        {
            session.RunTestOrder("""{"do":"match","userid":$me,"gametype":31,"mapid":"HU"}""");
            session.WaitUntil(Main.MatchScene);
            session.Play(condition: () => session.IsShown("resultsWindow"), afterStep: () => topics.Add(GameSession.Game.question.theme));
            session.Click("CloseResults");
            session.WaitUntil("HomeScene");
        }
        Assert.True(topics.Count > 5);
        Assert.DoesNotContain(Topic, topics);
    }
}
