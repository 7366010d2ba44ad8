namespace Vexillora.Home.Tests;

/// <summary>Base class for tests of the home screen without a server. Each test sets the player's data.</summary>
public abstract class HomeScreenTest : ClientTest
{
    protected HomeScreenTest()
    {
        ConnectionManager.loginAuth = "EMAIL";
        HomeSceneV2.needToOpenQuestHub = false;
        Main.deeplinkURL = "";
        Storage.Settings.Set("tos", "ok");
    }

    protected override string Configuration =>
        """{"minimal_client_version_google":"1.0.0","blog_url_xe":"https://vexillora.example/news","help_url_xe":"https://vexillora.example/help","home_play_menu_test_version":"../7"}""";

    /// <summary>Returns the commands that were sent since the last call, with their most important values, such as "startgame 31 0 0".</summary>
    protected override string[] TakeSentCommands() => [.. TakeSentMessages().Where(sent => sent["type"] == "command").Select(Describe)];

    static string Describe(JsonValue sent) =>
        string.Join(' ', new[] { "command", "code", "gametype", "practice", "index", "mapid", "id" }.Where(name => sent[name].Exists && sent[name] != "").Select(name => sent[name].Text));
}
