using Vexillora.Server.Players;

namespace Vexillora.Server.Tests;

public sealed class SentencesTests
{
    [Fact]
    public void Every_sentence_of_the_server_exists_in_all_languages()
    {
        var incomplete = from file in Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "Sentences"))
                         from sentence in File.ReadAllText(file).Split("\n[").Skip(1)
                         let lines = sentence.Split('\n', StringSplitOptions.RemoveEmptyEntries)
                         let languages = lines.Skip(1).Where(line => line[0] != '#').SelectMany(line => line.Split(' ')[0].Split('/'))
                         where !languages.Order().SequenceEqual(Languages.Ids.Skip(1).Order())
                         select $"{Path.GetFileName(file)}: [{lines[0]}: {string.Join(' ', Languages.Ids.Skip(1).Except(languages))}";

        Assert.Empty(incomplete);
        Assert.StartsWith("Лисёнок", Sentences.In(6, "guest"));
    }

    [Theory]
    [InlineData("greeting", "İyi akşamlar!", "tr"), InlineData("greeting", "SELAM", "tr"), InlineData("greeting", "HI!", "tr")]
    [InlineData("greeting", "Здравейте", "bg"), InlineData("thanks", "Koszi!", "hu")]
    [InlineData("play", "Játsszunk egyet?", "hu"), InlineData("play", "Dáme hru?", "cz"), InlineData("play", "Ещё одну игру?", "ru")]
    public void Computer_players_understand_common_phrases(string topic, string text, string language)
    {
        var author = new Player { Language = Array.IndexOf(Languages.Ids, language) };
        Assert.Equal(topic, Sentences.FindTopic(text, author, "robot", "play", "thanks", "greeting"));
    }
}
