namespace Vexillora.Home.Tests;

/// <summary>A player at home, whose data the test decides.</summary>
public abstract class AtHome : Play
{
    readonly List<string> faults = [];
    int read;

    protected AtHome()
    {
        World.Fault += Note;
        ConnectionManager.loginAuth = "EMAIL";
        HomeSceneV2.needToOpenQuestHub = false;
        Main.deeplinkURL = "";
        Storage.Settings.Set("tos", "ok");
        AssetBundleManager.Instance.Download = _ => throw new HttpRequestException("there is no network here");
    }

    protected override string Configuration =>
        """{"minimal_client_version_google":"1.0.0","blog_url_xe":"https://vexillora.example/news","help_url_xe":"https://vexillora.example/help","home_play_menu_test_version":"../7"}""";

    void Note(string where, Exception fault) => faults.Add($"{where}: {fault}");

    public override void Dispose()
    {
        base.Dispose();
        World.Fault -= Note;
        Assert.Empty(faults);
    }

    /// <summary>Somebody in the full game; members that are given replace his own.</summary>
    protected static JsonValue Player(string more = "{}")
    {
        var player = JsonValue.Parse("""
            {"type":"mydata","userid":7,"name":"Rowena","sex":2,"langid":1,"soldier":12,"gold":1234567,"emerald":3,"flags64":128,"clanid":0,"claninvite":0,"clanrequest":0,"loginstreak":0,
             "question_voting":0,"question_marking":0,"question_dupling":0,"question_reading":0,"troll_points":0,"abtest":[],"stats":{},
             "scores":{"season_id":"483","season_points":60000},"market":{"cardrewards":[{"cardreward":"","bonusreward":""}]}}
            """);
        foreach (var (name, value) in JsonValue.Parse(more).Members)
        {
            if (value.Kind != JsonKind.Object) player[name] = value;
            else foreach (var (inner, part) in value.Members) player[name][inner] = part;
        }
        return player;
    }

    /// <summary>The server tells who the player is; the game goes home if it isn't there.</summary>
    protected void Be(string more = "{}")
    {
        Say(Player(more).ToString());
        Wait(.1);
        Log.Tracing = true; // the test reads along, although only testers may
        if (Screen != "HomeScene") Go("HomeScene");
    }

    protected void Go(string scene)
    {
        Main.ChangeScene(scene);
        Wait(scene == "HomeScene" ? 1.8 : .6); // home stays behind its curtain until the yard can be seen
        Assert.Equal(scene, Screen);
    }

    protected bool Shows(string name) => World.IsOpen(name);

    protected string Read(string name) => World.Find<Text>(name)!.Value;

    /// <summary>Commands that were sent since the last look, as their words and those values that tell them apart.</summary>
    protected string[] Sent()
    {
        var news = Trace.Skip(read).Where(line => line.Contains("\"type\":\"command\"") && !line.Contains("CONN_ON_DATA")).Select(line => JsonValue.Parse(line[line.IndexOf('{')..]));
        var found = news.Where(sent => sent["command"] != "clientlog").Select(Word).ToArray();
        read = Trace.Count;
        return found;
    }

    static string Word(JsonValue sent) =>
        string.Join(' ', new[] { "command", "code", "gametype", "practice", "index", "mapid", "id" }.Where(name => sent[name].Exists && sent[name] != "").Select(name => sent[name].Text));
}
