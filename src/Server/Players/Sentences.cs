namespace Vexillora.Server.Players;

/// <summary>Texts of the server and of computer players in all languages. They are in the files of the folder "Sentences".</summary>
static class Sentences
{
    const string InEnglish = "xe";

    static readonly char[] gaps = [.. " \t\r\n.,;:!?¡¿…\"'()"];

    static readonly Dictionary<(string Sentence, string Language), string> texts = Load(Path.Combine(AppContext.BaseDirectory, "Sentences"));

    static Dictionary<(string, string), string> Load(string folder)
    {
        var texts = new Dictionary<(string, string), string>();
        foreach (var file in Directory.GetFiles(folder, "*.txt"))
        {
            var sentence = "";
            foreach (var line in File.ReadLines(file).Where(line => line != "" && line[0] != '#'))
            {
                if (line[0] == '[')
                {
                    sentence = line.Trim('[', ']');
                    continue;
                }
                var gap = line.IndexOf(' ');
                foreach (var language in line[..gap].Split('/')) texts.Add((sentence, language), line[(gap + 1)..]);
            }
        }
        return texts;
    }

    /// <summary>Returns a text in a language. If it contains {0}, this is replaced by <paramref name="about"/>.</summary>
    public static string In(int language, string sentence, object? about = null) =>
        texts[(sentence, Languages.Exists(language) ? Languages.Ids[language] : InEnglish)].Replace("{0}", about?.ToString());

    /// <summary>Returns a text in the language of the player who reads it. If it contains {0}, this is replaced by <paramref name="about"/>.</summary>
    public static string In(Player reader, string sentence, object? about = null) => In(reader.Language, sentence, about);

    /// <summary>Returns the first of these topics that a player's message mentions, in his language or in English; empty for none.</summary>
    public static string FindTopic(string text, Player from, params string[] topics)
    {
        var words = Languages.Plain(text).Split(gaps, StringSplitOptions.RemoveEmptyEntries);
        return topics.FirstOrDefault(topic => Array.Exists(words, word => Known(topic).Any(word.StartsWith))) ?? "";

        IEnumerable<string> Known(string topic) => $"{In(from, topic + "?")} {In(0, topic + "?")}".Split(' ');
    }
}
