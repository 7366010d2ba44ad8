using Vexillora.Client.Core;
using Vexillora.Engine;

namespace Vexillora.Texts.Tests;

public sealed class WordFormsTests : IDisposable
{
    public void Dispose() => (Lang.langId, Main.myData) = ("", JsonValue.Missing);

    /// <summary>Tests the singular and plural forms after numbers in several languages. "xe" is English.</summary>
    [Theory]
    [InlineData("xe", "point|points", "0 points, 1 point, 2 points, 21 points, 1 000 points")]
    [InlineData("fr", "point|points", "0 point, 1 point, 2 points, 101 points")]
    [InlineData("br", "ponto|pontos", "0 ponto, 1 ponto, 2 pontos")]
    [InlineData("cz", "bod|body|bodů", "0 bodů, 1 bod, 2 body, 4 body, 5 bodů, 21 bodů, 22 bodů")]
    [InlineData("pl", "punkt|punkty|punktów", "0 punktów, 1 punkt, 3 punkty, 5 punktów, 12 punktów, 21 punktów, 22 punkty, 112 punktów, 1 234 punkty")]
    [InlineData("ru", "очко|очка|очков", "0 очков, 1 очко, 2 очка, 5 очков, 11 очков, 14 очков, 21 очко, 24 очка, 111 очков, 54 000 очков")]
    [InlineData("rs", "poen|poena|poena", "1 poen, 3 poena, 11 poena, 31 poen")]
    [InlineData("si", "točka|točki|točke|točk", "0 točk, 1 točka, 2 točki, 3 točke, 4 točke, 5 točk, 11 točk, 101 točka, 102 točki, 104 točke, 200 točk")]
    [InlineData("ro", "punct|puncte|de puncte", "0 puncte, 1 punct, 2 puncte, 19 puncte, 20 de puncte, 100 de puncte, 101 puncte, 119 puncte, 1 000 de puncte")]
    public void The_form_of_a_word_depends_on_its_number(string language, string forms, string expected)
    {
        Lang.langId = language;

        var said = expected.Split(", ").Select(number => $"$NUM {{NUM: {forms}}}".With("$NUM", string.Concat(number.TakeWhile(c => !char.IsLetter(c))).TrimEnd()));

        Assert.Equal(expected, string.Join(", ", said));
    }

    [Theory]
    [InlineData("İpek", "ipek"), InlineData("Işık", "IŞIK"), InlineData("Iron Fox", "iron"), InlineData("Глеб", "глеб")]
    public void A_search_ignores_upper_and_lower_case(string name, string typed) => Assert.True(name.ContainsText(typed));

    [Fact]
    public void Each_word_depends_on_its_own_number()
    {
        Lang.langId = "xe";
        const string text = "#m {m: question|questions} and #g {g: guess|guesses}, {me: my lord|my lady}";

        Assert.Equal("1 question and 2 guesses, my lady", text.With("#m", "1").With("#g", "2").ChooseBySex(isWoman: true));
        Assert.Equal("no questions", "#m {m: question|questions}".With("#m", "no"));
    }

    /// <summary>Without the invisible character U+200E at its beginning, the whole sentence would be shown from right to left.</summary>
    [Fact]
    public void A_sentence_after_an_Arabic_name_keeps_its_direction()
    {
        Assert.Equal("\u200Eسلمى won.", "#NAME won.".With("#NAME", "سلمى"));
        Assert.Equal("سلمى", "#NAME".With("#NAME", "سلمى"));
    }

    [Fact]
    public void A_text_can_depend_on_the_players_sex()
    {
        var (asset, file) = (Lang.TextsPath, Path.GetTempFileName());
        try
        {
            File.WriteAllText(file, """{"root":{"pl":{"title":"{me: Rycerz|Rycerka}","days":"%N {N: dzień|dni|dni}"}}}""");
            Lang.TextsPath = file;
            Lang.Import();
            Lang.langId = "pl";
            Assert.Equal("Rycerz", Lang.Get("title"));
            Main.myData = JsonValue.Parse("""{"sex":2}""");
            Assert.Equal("Rycerka", Lang.Get("title"));
            Assert.Equal("1 dzień", Lang.Get("days", [new("N", "1")]));
        }
        finally
        {
            Lang.TextsPath = asset;
            File.Delete(file);
        }
    }
}
