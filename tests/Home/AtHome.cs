namespace Vexillora.Home.Tests;

/// <summary>A player at home, whose data the test decides.</summary>
public abstract class AtHome : Play
{
    protected AtHome()
    {
        ConnectionManager.loginAuth = "EMAIL";
        HomeSceneV2.needToOpenQuestHub = false;
        Main.deeplinkURL = "";
        Storage.Settings.Set("tos", "ok");
    }

    protected override string Configuration =>
        """{"minimal_client_version_google":"1.0.0","blog_url_xe":"https://vexillora.example/news","help_url_xe":"https://vexillora.example/help","home_play_menu_test_version":"../7"}""";

    /// <summary>Commands that were sent since the last look, as their words and those values that tell them apart.</summary>
    protected override string[] Sent() => [.. SentMessages().Where(sent => sent["type"] == "command").Select(Word)];

    static string Word(JsonValue sent) =>
        string.Join(' ', new[] { "command", "code", "gametype", "practice", "index", "mapid", "id" }.Where(name => sent[name].Exists && sent[name] != "").Select(name => sent[name].Text));
}
