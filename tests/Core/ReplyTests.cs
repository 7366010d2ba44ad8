using System.Text.RegularExpressions;
using Vexillora.Client.Library;

namespace Vexillora.Core.Tests;

/// <summary>Tests how the client reacts to each reply of the server (answers.txt) and to "OK" in each message box (oks.txt).</summary>
public partial class ReplyTests : ClientTest
{
    static List<Match> Read(string file, Regex form) => [.. File.ReadLines(file).Where(line => line is not "" and not ['#' or ' ', ..]).Select(line => form.Match(line))];

    void Listen(IEnumerable<Match> lines) =>
        World.PersistentScene.Root.Add(new Node()).Attach(BroadcastRecorder.Create(lines.Where(line => line.Groups["told"].Success).Select(line => line.Groups["told"].Value.Split('=')[0])));

    static Node? Dialog => Main.actAlertDialog is { } dialog && dialog != null ? dialog : null;

    /// <summary>Text of the open message box, or of the advisor's speech bubble if there is none.</summary>
    string Message => Dialog is { } dialog ? dialog.Need<Text>("msgField").Value : World.IsOpen("AdvisorPopup") ? World.Find("AdvisorPopup")!.Need<Text>("Message").Value : "";

    void Prepare()
    {
        WebAddress.Browser = _ => { };
        World.Load("Stage");
        Wait(.3);
        Main.myData = JsonValue.Parse("""{"userid":1,"name":"Rowena","sex":2,"clanid":3}""");
        Storage.Settings.Set("tos", "ok");
        Main.AlertOnNo("");
        BroadcastRecorder.Heard.Clear();
        Trace.Clear();
    }

    [Fact]
    public void Each_reply_of_the_server_has_the_expected_effect()
    {
        var failures = new List<string>();
        var lines = Read("answers.txt", Answer());
        Listen(lines);
        foreach (var line in lines)
        {
            var parts = line.Groups;
            var error = parts["error"].Value switch { "-" => "", "*" => "other", var word => word };
            Prepare();
            ReceiveMessage($$"""{"type":"command","command":"{{parts["command"]}}","error":"{{error}}","clanid":7}""");
            Wait(.3);

            var seen = $"text '{Message}', ok '{Dialog?.Get<AlertDialog>()!.callbackId}', scene '{Screen}', told '{string.Join(' ', BroadcastRecorder.Heard)}'";
            var text = parts["text"].Success ? Lang.Get(parts["text"].Value) : parts["sentence"].Success ? Lang.Get("refused_unknown") : "";
            var scene = parts["scene"].Success ? parts["scene"].Value : "Stage";
            var expected = $"text '{text}', ok '{parts["ok"].Value}', scene '{scene}', told '{parts["told"].Value}'";
            if (text.StartsWith("missing: ") || seen != expected) failures.Add($"{line}\n   {seen}");
        }
        Assert.True(failures.Count == 0, string.Join('\n', failures));
    }

    [GeneratedRegex("""^(?<command>\S+) (?<error>\S+)( nothing| (?<sentence>sentence)| "(?<text>[^"]+)")?( > (?<ok>\S+))?( @ (?<scene>\S+))?( ! (?<told>\S+))?$""")]
    private static partial Regex Answer();

    [Theory]
    [InlineData("qmark")]
    [InlineData("qvote")]
    [InlineData("qdupl")]
    [InlineData("qread")]
    public void A_reviewed_question_is_removed_but_other_kinds_are_kept(string kind)
    {
        foreach (var end in new[] { "save", "skip" })
        {
            string[] kinds = ["qmark", "qvote", "qdupl", "qread"];
            foreach (var one in kinds) ReceiveMessage($$"""{"type":"{{one}}","qid":5}""");
            ReceiveMessage($$"""{"type":"command","command":"{{kind}}_{{end}}","error":""}""");
            Wait(.1);
            JsonValue[] left = [Library_helper.qMarkData, Library_helper.qVoteData, Library_helper.qDuplingData, Library_helper.qReadData];
            Assert.Equal(kinds.Select(one => one != kind), left.Select(question => question.Exists));
        }
    }

    [Fact]
    public void OK_has_the_expected_effect_in_each_message_box()
    {
        var failures = new List<string>();
        var lines = Read("oks.txt", Ok());
        Listen(lines);
        foreach (var line in lines)
        {
            var parts = line.Groups;
            Prepare();
            Storage.Settings.Set("loginAuth", "GUID"); // with a stored login the advisor doesn't ask for the language
            Main.AlertDraw("", "?", true, true, parts["id"].Value);
            AlertDialog.instance.OkPressed();
            var asked = Trace.Where(trace => trace.Contains("\"type\":\"command\"")).Select(trace => Command().Match(trace).Groups[1].Value).ToList();
            Wait(.3);

            var seen = $"text '{Message}', scene '{Screen}', told '{string.Join(' ', BroadcastRecorder.Heard)}', asked '{string.Join(' ', asked)}'";
            var expected = $"text '', scene '{(parts["scene"].Success ? parts["scene"] : "Stage")}', told '{parts["told"]}', asked '{parts["asked"]}'";
            if (seen != expected) failures.Add($"{line}\n   {seen}");
            Main.instance.CancelCalls();
            ConnectionManager.reconnectCounter = 0;
        }
        Assert.True(failures.Count == 0, string.Join('\n', failures));
    }

    [GeneratedRegex("""^(?<id>\S+)( @ (?<scene>\S+))?( ! (?<told>\S+))?( > (?<asked>\S+))?$""")]
    private static partial Regex Ok();

    [GeneratedRegex("\"command\":\"([^\"]+)\"")]
    private static partial Regex Command();
}
