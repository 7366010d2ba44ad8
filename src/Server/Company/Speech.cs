using Vexillora.Server.Players;

namespace Vexillora.Server.Company;

/// <summary>The few sentences that residents say and the few words that they understand. Each area has a file of its own in Sentences.</summary>
static class Speech
{
    static readonly char[] Gaps = [.. " \t\r\n.,;:!?¡¿…\"'()"];

    static readonly Dictionary<(string Sentence, string Language), string> Texts = Load(Path.Combine(AppContext.BaseDirectory, "Company", "Sentences"));

    static Dictionary<(string, string), string> Load(string folder)
    {
        var texts = new Dictionary<(string, string), string>();
        foreach (var file in Directory.GetFiles(folder, "*.txt"))
        {
            var sentence = "";
            foreach (var line in File.ReadLines(file).Where(line => line != "" && line[0] != '#'))
            {
                if (line[0] == '[') sentence = line.Trim('[', ']');
                else foreach (var language in line[..line.IndexOf(' ')].Split('/')) texts.Add((sentence, language), line[(line.IndexOf(' ') + 1)..]);
            }
        }
        return texts;
    }

    /// <summary>A sentence in the language of whoever it is for.</summary>
    public static string Say(string sentence, Player to, object? about = null) =>
        Texts[(sentence, Languages.Ids[to.Language])].Replace("{0}", about?.ToString());

    /// <summary>What somebody of tin answers a person; empty when he understands nothing.</summary>
    public static string Answer(string text, Player me, Player you) => Hear(text, you, "robot", "play", "points", "thanks", "greeting") switch
    {
        "robot" => Say("tin", you),
        "points" => Say("points", you, me.Season.Points),
        "greeting" => Say("greeting", you, you.Name),
        "" => "",
        var topic => Say(topic, you),
    };

    /// <summary>The first of these topics that a person's text touches, in his own language or in English; empty when it is none.</summary>
    public static string Hear(string text, Player from, params string[] topics)
    {
        var words = text.ToLowerInvariant().Split(Gaps, StringSplitOptions.RemoveEmptyEntries);
        return topics.FirstOrDefault(topic => Array.Exists(words, word => Known(topic).Any(word.StartsWith))) ?? "";

        IEnumerable<string> Known(string topic) => $"{Texts[(topic + "?", Languages.Ids[from.Language])]} {Texts[(topic + "?", "xe")]}".Split(' ');
    }
}
