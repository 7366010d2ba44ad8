namespace Vexillora.Server.Players;

/// <summary>What the server itself says, in all languages: the files of its folder "Sentences", one for each subject.</summary>
static class Sentences
{
    const string InEnglish = "xe";

    static readonly Dictionary<(string Sentence, string Language), string> texts = Load(Path.Combine(AppContext.BaseDirectory, "Sentences"));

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

    /// <summary>A sentence in a language by its number, with {0} filled in.</summary>
    public static string In(int language, string sentence, object? about = null) =>
        texts[(sentence, Languages.Exists(language) ? Languages.Ids[language] : InEnglish)].Replace("{0}", about?.ToString());
}
