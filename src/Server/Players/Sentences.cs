namespace Vexillora.Server.Players;

/// <summary>Texts of the server and of computer players in all languages. They are in the files of the folder "Sentences".</summary>
static class Sentences
{
    /// <summary>Id of international English in <see cref="Languages.Ids"/>.</summary>
    const string InEnglish = "xe";

    static readonly char[] separators = [.. " \t\r\n.,;:!?¡¿…\"'()"];

    static readonly Dictionary<(string Key, string Language), string> texts = Load(Path.Combine(AppContext.BaseDirectory, "Sentences"));

    /// <summary>Reads all texts from the files in a folder. Their keys consist of the text's name and the id of its language.</summary>
    static Dictionary<(string, string), string> Load(string folder)
    {
        var texts = new Dictionary<(string, string), string>();
        foreach (var file in Directory.GetFiles(folder, "*.txt"))
        {
            var key = "";
            foreach (var line in File.ReadLines(file).Where(line => line != "" && line[0] != '#'))
            {
                if (line[0] == '[')
                {
                    key = line.Trim('[', ']');
                    continue;
                }
                var space = line.IndexOf(' ');
                foreach (var language in line[..space].Split('/')) texts.Add((key, language), line[(space + 1)..]);
            }
        }
        return texts;
    }

    /// <summary>Returns the text with this key in a language. If it contains {0}, this is replaced by <paramref name="argument"/>.</summary>
    /// <param name="language">Number of the language, which is its index in <see cref="Languages.Ids"/>.</param>
    public static string In(int language, string key, object? argument = null) =>
        texts[(key, Languages.Exists(language) ? Languages.Ids[language] : InEnglish)].Replace("{0}", argument?.ToString());

    /// <summary>
    /// Returns the text with this key in the language of the player who reads it. If it contains {0}, this is replaced by
    /// <paramref name="argument"/>.
    /// </summary>
    public static string In(Player reader, string key, object? argument = null) => In(reader.Language, key, argument);

    /// <summary>
    /// Returns the first of these topics that a player's message mentions, in his language or in English; empty for none. The files in the folder
    /// "Sentences" list the words for each topic.
    /// </summary>
    public static string FindTopic(string text, Player author, params string[] topics)
    {
        var words = Languages.ToComparable(text).Split(separators, StringSplitOptions.RemoveEmptyEntries);
        return topics.FirstOrDefault(topic => Array.Exists(words, word => WordsOf(topic).Any(word.StartsWith))) ?? "";

        IEnumerable<string> WordsOf(string topic) => $"{In(author, topic + "?")} {In(0, topic + "?")}".Split(' ');
    }
}
