using Vexillora.Server.Players;

namespace Vexillora.Server.Company;

/// <summary>The few sentences that residents say, and the few words that they understand.</summary>
static class Speech
{
    static readonly char[] Gaps = [.. " \t\r\n.,;:!?¡¿…\"'()"];

    /// <summary>A sentence in the language of whoever it is for.</summary>
    public static string Say(string sentence, Player to, object? about = null) =>
        Sentences.In(to.Language, sentence, about);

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
        var words = Languages.Plain(text).Split(Gaps, StringSplitOptions.RemoveEmptyEntries);
        return topics.FirstOrDefault(topic => Array.Exists(words, word => Known(topic).Any(word.StartsWith))) ?? "";

        IEnumerable<string> Known(string topic) => $"{Sentences.In(from.Language, topic + "?")} {Sentences.In(0, topic + "?")}".Split(' ');
    }
}
