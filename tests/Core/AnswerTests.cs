using System.Text.RegularExpressions;

namespace Vexillora.Core.Tests;

/// <summary>Every answer of the server to a command, as the protocol tells it.</summary>
public partial class AnswerTests : Play
{
    [Fact]
    public void Every_answer_has_its_own_consequence()
    {
        var failures = new List<string>();
        var witness = World.Lasting.Root.Add(new Node()).Add<Witness>();
        foreach (var line in File.ReadLines("answers.txt").Where(l => l is not "" and not ['#' or ' ', ..]))
        {
            var parts = Line().Match(line).Groups;
            var error = parts["error"].Value switch { "-" => "", "*" => "other", var word => word };
            World.Load("Stage");
            Wait(.3);
            Main.myData = JsonValue.Parse("""{"userid":1,"clanid":3}""");
            Main.AlertOnNo("");
            witness.Heard.Clear();

            Say($$"""{"type":"command","command":"{{parts["command"]}}","error":"{{error}}","clanid":7}""");
            Wait(.3);

            var seen = $"text '{Message}', ok '{(Message == "" ? "" : AlertDialog.instance.callbackId)}', scene '{Screen}', told '{string.Join(' ', witness.Heard)}'";
            var text = parts["text"].Success ? Lang.Get(parts["text"].Value) : parts["word"].Success ? error : "";
            var scene = parts["scene"].Success ? parts["scene"].Value : "Stage";
            var expected = $"text '{text}', ok '{parts["ok"].Value}', scene '{scene}', told '{parts["told"].Value}'";
            if (text.StartsWith("missing: ") || seen != expected) failures.Add($"{line}\n   {seen}");
        }
        Assert.True(failures.Count == 0, string.Join('\n', failures));
    }

    string Message => Main.actAlertDialog is { } dialog && dialog != null ? dialog.Need<Text>("msgField").Value : "";

    [GeneratedRegex("""^(?<command>\S+) (?<error>\S+)( nothing| (?<word>word)| "(?<text>[^"]+)")?( > (?<ok>\S+))?( @ (?<scene>\S+))?( ! (?<told>\S+))?$""")]
    private static partial Regex Line();
}
