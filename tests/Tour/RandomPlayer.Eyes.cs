using System.Diagnostics;
using System.Text.RegularExpressions;
using Raylib_cs;
using SkiaSharp;
using Vexillora.Client.Core;
using Vexillora.Client.Match;
using Vexillora.Client.Net;
using Vexillora.Engine;
using Vexillora.Server.Matches;

namespace Vexillora.Tour;

/// <summary>Finds faults while the random test plays.</summary>
sealed partial class RandomPlayer
{
    static readonly string[] goods = ["gold", "emerald", "sapphire", "ruby"];

    readonly Action<string> log;
    string unseen = "", read = "";
    (int, int) seen;
    readonly StreamReader serverLog;
    (long, string, int, int, string) stage;
    (double, double) stageBegan;

    /// <summary>Text of the open message box. Empty if there is none.</summary>
    static string Message => Main.actAlertDialog is { IsDestroyed: false } && AlertDialog.instance is { IsDestroyed: false } asks ? asks.msgField.Value : "";

    /// <summary>Writes a line into the game's log, and reports it as a fault if it is an error. Any thread may call this.</summary>
    void CheckLogLine(string line)
    {
        log(line);
        if (line.StartsWith("ERROR ", StringComparison.Ordinal)) ReportFault(line);
    }

    void ReportFault(string what)
    {
        lock (reportedFaults)
            if (!reportedFaults.Add(Digits().Replace(what.Split('\n')[0], "#"))) return;
        Console.WriteLine($"{what}\n    {role.Name} after {played / 60:0} minutes on {Scene}: {string.Join(" | ", lastActions.ToArray())}");
        unseen = $"fault {reportedFaults.Count}";
    }

    void TellHowFar()
    {
        Console.WriteLine($"{Guide.Note}{role.Name}: {played / 60:0} minutes of the game in {watch.Elapsed.TotalMinutes:0}: {pressed.Values.Sum()} presses on {pressed.Count} things, {Process.GetCurrentProcess().WorkingSet64 >> 20} MB, of which objects in use {GC.GetTotalMemory(forceFullCollection: true) >> 20} MB, in a window of {Raylib.GetRenderWidth()} x {Raylib.GetRenderHeight()}");
        ReadServerLog();
    }

    void Photograph(string name)
    {
        using var bitmap = game.Window.TakeScreenshot();
        using var file = File.Create(Path.Combine(folder, name + ".png"));
        bitmap.Encode(file, SKEncodedImageFormat.Png, 90);
    }

    /// <summary>Draws the window, and reports faults that it shows.</summary>
    void CheckWindow()
    {
        var before = game.World.Time;
        game.Window.RunOnce();
        clock.Advance(TimeSpan.FromSeconds(game.World.Time - before));
        foreach (var text in game.World.All<Text>().Where(text => text.Active && OddText().IsMatch(text.Value))) ReportFault($"'{text.Path}' says '{text.Value}'");
        foreach (var button in game.World.All<Element>().Where(element => element.Active && element.Get<Button>() is { Enabled: true, HasAction: false })) ReportFault($"'{button.Path}' can be pressed but does nothing");
        foreach (var good in goods)
            if (Main.myData[good].Long < 0) ReportFault($"the player has {Main.myData[good].Long} {good}");
        foreach (var twins in game.World.Scenes.SelectMany(scene => scene.Root.Children).Where(node => node.Active && node.Name != "").GroupBy(node => node.Name).Where(same => same.Count() > 1))
            ReportFault($"there are {twins.Count()} of {twins.Key}");
        if (Scene == Main.MatchScene && GameEngineV2Main.gameData is { state: not "", p1.userid: 0 } match) ReportFault($"nobody plays this match: {match.gametype} {match.state}/{match.phase}");
        if (seen != (seen = (Raylib.GetRenderWidth(), Raylib.GetRenderHeight())) || unseen == "") return; // a resized window can only be captured after its next frame
        Photograph(unseen);
        unseen = "";
    }

    /// <summary>Reads a new message box. Reports a fault if the server has refused a command for a reason that the client doesn't know.</summary>
    void CheckMessageBox()
    {
        if (read == (read = Message) || read == "") return;
        Record($"reads '{read}'");
        if (read == Lang.Get("refused_unknown")) ReportFault("the server refuses something for an unknown reason");
    }

    /// <summary>Reports a fault if the client shows other amounts of gold, gems or boosters than the server has stored.</summary>
    void CountGoods()
    {
        AwaitMessages(); // the last click may have bought something
        // during a match, used boosters are reported by the match itself
        if (game.Server is null || !isHeard || Main.clientState != "CLIENT_READY" || Scene == Main.MatchScene) return;
        var (me, known) = (Me, Goods());
        Order("""{"do":"player"}""");
        AwaitMessages();
        if (isHeard && me == Me && Goods() is var real && real != known) ReportFault($"he has {real}, but the game showed {known}");

        static string Goods() => string.Join(", ", goods.Select(good => $"{Main.myData[good].Long} {good}")) + " " + Main.myData["boosters"];
    }

    /// <summary>Reports new exceptions in the server's log as faults.</summary>
    void ReadServerLog()
    {
        while (serverLog.ReadLine() is { } line)
            if (line.Contains("Exception: ")) ReportFault($"the server: {line}");
    }

    Node? ButtonThere => game.UserInterface.Hit(pointer)?.FindAbove<Button>()?.Node;

    /// <summary>Clicks a button that should leave the screen, up to three times. Reports a fault if nothing changes.</summary>
    void TryLeaving(Node way)
    {
        var page = Page();
        for (var times = 0; times < 3; times++)
        {
            Click(Frame);
            Advance(5); // longer than the slowest simulated connection takes
            if (!ConnV2.connected || !isHeard || ButtonThere != way || Page() != page) return;
        }
        ReportFault($"'{way.Path}' leads nowhere on {Scene}");

        // digits are ignored, because a countdown changes without a click
        string Page() => Digits().Replace(string.Join('|', game.World.All<Text>().Where(text => text.Active).Select(text => text.Value)), "#");
    }

    /// <summary>The match that is running, or null. Players can't leave it before its end.</summary>
    GameState? RunningMatch => Scene == Main.MatchScene && GameEngineV2Main.gameData is { state: not ("" or "END") } match ? match : null;

    /// <summary>Reports a match that stands still. Call it only after all messages of the server were received; each phase has a time limit.</summary>
    void WatchMatch()
    {
        if (RunningMatch is not { } match) return;
        if (stage != (stage = (match.gameid, match.state, match.round, match.turn, match.phase))) stageBegan = Now;
        var longest = match.state == "START" && GameEngineV2Main.massGameData is not null ? Rules.Durations.JoiningWithHost : Rules.Durations.Results;
        if (IsLong(stageBegan, StuckTime + longest / 1000)) ReportFault($"the match stands still: {match.gametype} {match.state}/{match.phase}");
    }

    [GeneratedRegex(@"\d+")]
    private static partial Regex Digits();

    /// <summary>Matches texts that players must not see, such as keys, placeholders and type names.</summary>
    [GeneratedRegex(@"missing: |\b[A-Z]{3,}_[A-Z_]+\b|\{\d\}|\bNaN\b|System\.")]
    private static partial Regex OddText();
}
