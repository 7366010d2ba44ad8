using System.Reflection;
using System.Text.RegularExpressions;
using Vexillora.Client;
using Vexillora.Client.Core;
using Vexillora.Engine;

namespace Vexillora.Texts.Tests;

/// <summary>Checks names within strings and layouts, where the compiler finds no typing errors: scenes, broadcasts, text keys, and the phases of matches.</summary>
public sealed partial class NamesTests
{
    static readonly string Source = typeof(NamesTests).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().Single(data => data.Key == "Source").Value!;

    static readonly string[] Files = [.. Directory.GetFiles(Source, "*.*", SearchOption.AllDirectories).Where(file => !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}") && !file.Contains($"{Path.DirectorySeparatorChar}bin{Path.DirectorySeparatorChar}"))];

    static readonly Type[] Components = [.. typeof(GameClient).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Component)) && !type.IsAbstract && !type.IsNested)];

    static IEnumerable<string> Found(Regex pattern, string extension) =>
        from file in Files
        where file.EndsWith(extension)
        from Match match in pattern.Matches(Comment().Replace(File.ReadAllText(file), ""))
        from Capture name in match.Groups["name"].Captures
        select name.Value;

    static void AllExist(string kind, IEnumerable<string> names, Func<string, bool> exists)
    {
        var unknown = string.Join('\n', names.Distinct().Where(name => !exists(name)).Select(name => $"{kind} {name}").Order());
        Assert.True(unknown == "", unknown);
    }

    [Fact]
    public void Every_named_scene_has_a_screen()
    {
        var layouts = Files.Where(file => file.EndsWith(".xml")).Select(Path.GetFileNameWithoutExtension).ToHashSet();
        AllExist("scene", Found(SceneName(), ".cs"), layouts.Contains);
    }

    [Fact]
    public void Every_broadcast_has_a_receiver()
    {
        var methods = Components.SelectMany(type => type.GetMethods(BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)).Select(method => method.Name).ToHashSet();
        AllExist("broadcast", Found(BroadcastName(), ".cs"), methods.Contains);
    }

    [Fact]
    public void Every_text_key_has_a_text()
    {
        var texts = new TextFiles(Path.Combine(AppContext.BaseDirectory, "Texts")).GetTexts(TextFiles.Base);
        AllExist("text", [.. Found(KeyInCode(), ".cs"), .. Found(KeyInLayout(), ".xml")], texts.ContainsKey);
    }

    [Fact]
    public void Every_phase_of_a_match_is_one_that_the_server_sends()
    {
        var rules = File.ReadAllText(Path.Combine(Source, "..", "Server", "Matches", "RULES.md"));
        string[] ofIslands = ["BROKEN", "STAGE"]; // they belong to another game, which has no phases
        AllExist("phase", Found(StateOrPhase(), ".cs").Except(ofIslands), name => Regex.IsMatch(rules, $"`(GQ|MCQ)?{name}`"));
    }

    [Fact]
    public void Every_component_has_a_unique_name() =>
        Assert.Empty(Components.GroupBy(type => type.Name).Where(same => same.Count() > 1).Select(same => string.Join(", ", same)));

    [GeneratedRegex("<!--.*?-->", RegexOptions.Singleline)]
    private static partial Regex Comment();

    [GeneratedRegex("""(ChangeScene|LoadScene)\("(?<name>\w+)"\s*[,)]""")]
    private static partial Regex SceneName();

    [GeneratedRegex("""(BroadcastToAll|\.Broadcast)\((nameof\((\w+\.)*|")(?<name>\w+)["\)]\s*[,)]""")]
    private static partial Regex BroadcastName();

    [GeneratedRegex("""([gG]ame\.state|[pP]hase\b|case \()[^"\n]*("(?<name>[A-Z]+)"( or |, )?)+""")]
    private static partial Regex StateOrPhase();

    [GeneratedRegex("""(Lang\.Get|SetKey)\("(?<name>\w+)"\)""")]
    private static partial Regex KeyInCode();

    [GeneratedRegex(""" (text|title|hint|label)="@(?<name>\w+)" """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex KeyInLayout();
}
