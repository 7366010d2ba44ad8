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
    [InlineData("İyi akşamlar!", "tr"), InlineData("SELAM", "tr"), InlineData("HI!", "tr"), InlineData("Здравейте", "bg")]
    public void Computer_players_understand_greetings_in_capital_letters(string text, string language) =>
        Assert.Equal("greeting", Sentences.FindTopic(text, new Player { Language = Array.IndexOf(Languages.Ids, language) }, "robot", "greeting"));
}
