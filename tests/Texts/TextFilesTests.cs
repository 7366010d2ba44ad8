using System.Text.Json;
using System.Text.RegularExpressions;
using Vexillora.Client.Core;
using Vexillora.Shared;

namespace Vexillora.Texts.Tests;

public sealed partial class TextFilesTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("texts").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void A_missing_text_is_taken_from_English()
    {
        Write("xe", "# a note\nyes = Yes\n\nsum = 1 + 1 = 2\nprice = 100\nlines = one\\ntwo\n");
        Write("hu", "yes = Igen\n");
        var texts = new TextFiles(folder);

        Assert.Equal("Igen", texts.GetTexts("hu")["yes"]);
        Assert.Equal("1 + 1 = 2", texts.GetTexts("hu")["sum"]);
        Assert.Equal("one\ntwo", texts.GetTexts("a language without a file")["lines"]);
        Assert.Equal(["sum", "lines"], texts.GetUntranslatedKeys("hu"));
    }

    [Fact]
    public void The_price_among_the_texts_is_the_one_that_players_pay() =>
        Assert.Equal(Prices.DragonOrder.ToString(), new TextFiles(Path.Combine(AppContext.BaseDirectory, "Texts")).GetTexts("hu")["profile_scene_my_player_vip_5_p"]);

    [Theory]
    [InlineData("yes = Yes\nno\n", "yes = Igen\n", "xe.txt, line 2")]
    [InlineData("yes = Yes\n\nyes = Aye\n", "yes = Igen\n", "xe.txt, line 3")]
    [InlineData("yes = Yes\n", "# magyar\nyse = Igen\n", "hu.txt, line 2")]
    public void An_error_in_a_text_file_names_its_line(string english, string hungarian, string place)
    {
        Write("xe", english);
        Write("hu", hungarian);

        Assert.StartsWith(place, Assert.Throws<FormatException>(() => new TextFiles(folder)).Message);
    }

    [Fact]
    public void Every_language_has_the_same_placeholders()
    {
        using var joined = JsonDocument.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Assets", "lang.json")));
        var languages = joined.RootElement.GetProperty("root");
        var english = languages.GetProperty(TextFiles.Base);

        var changed = from language in languages.EnumerateObject()
                      from text in language.Value.EnumerateObject()
                      where !Filled(text.Value).SequenceEqual(Filled(english.GetProperty(text.Name)))
                      select $"{language.Name}: {text.Name}";

        Assert.Empty(changed);
    }

    [Fact]
    public void Every_language_has_the_right_number_of_word_forms()
    {
        var texts = new TextFiles(Path.Combine(AppContext.BaseDirectory, "Texts"));

        var wrong = from language in Lang.langIds.Skip(1)
                    from text in texts.GetTexts(language)
                    let borrowed = texts.GetUntranslatedKeys(language).ToHashSet()
                    from Match word in WordForms.Forms().Matches(text.Value)
                    let name = word.Groups["name"].Value
                    let expected = name == WordForms.Player ? 2 : WordForms.CountForms(borrowed.Contains(text.Key) ? TextFiles.Base : language)
                    where word.Groups["forms"].Value.Split('|').Length != expected || name != WordForms.Player && !Placeholder().Matches(text.Value).Any(place => place.Value[1..] == name)
                    select $"{language}: {text.Key}: {word.Value}";

        Assert.Empty(wrong);
    }

    /// <summary>Finds quotation marks and words from other languages, and spaces at which a line could break before a punctuation mark or within a number.</summary>
    [Theory]
    [InlineData("fr", "[“”„]| [!?;:»]|« ")]
    [InlineData("de cz bg", "[«»”]")]
    [InlineData("hu pl ro rs", "[«»“]")]
    [InlineData("ru es", "[“”„]")]
    [InlineData("si", "[“”„]|\\bOK\\b")]
    [InlineData("tr", "[«»„]|\\bOK\\b")]
    [InlineData("xe xs ar br", "[«»„]")]
    [InlineData("ar", "\\b([Tt]ienes|[Pp]uedes|[Qq]uieres|[Aa]quí|contigo)\\b")]
    public void Every_language_has_its_own_quotation_marks_and_spaces(string languages, string foreign)
    {
        var texts = new TextFiles(Path.Combine(AppContext.BaseDirectory, "Texts"));

        Assert.Empty(from language in languages.Split(' ')
                     from text in texts.GetTexts(language)
                     where Regex.IsMatch(text.Value, foreign + "|['\"]|\\.\\.\\.|\\d \\d{3}")
                     select $"{language}: {text.Key}: {text.Value}");
    }

    /// <summary>Comments divide the text files into sections. Each text must be in the same section in all languages, so that translators find it.</summary>
    [Fact]
    public void Every_text_is_in_the_same_section_in_all_languages()
    {
        var texts = Path.Combine(AppContext.BaseDirectory, "Texts");
        var english = Sections(Path.Combine(texts, "xe.txt"));

        var misplaced = from file in Directory.GetFiles(texts, "*.txt")
                        where Path.GetFileName(file) != "us.txt" // only the language's own name
                        from text in Sections(file)
                        where text.Value != english[text.Key]
                        select $"{Path.GetFileName(file)}: {text.Key}";

        Assert.Empty(misplaced);
    }

    /// <summary>Returns the number of the section for each text key. Sections are counted from the end, because the comments at the top differ.</summary>
    static Dictionary<string, int> Sections(string file)
    {
        var (sections, section, wasNote) = (new Dictionary<string, int>(), 0, false);
        foreach (var line in File.ReadLines(file).Reverse())
        {
            if (line.StartsWith('#') && !wasNote) section++;
            else if (!line.StartsWith('#') && line.Contains('=')) sections[line[..line.IndexOf('=')].Trim()] = section;
            wasNote = line.StartsWith('#');
        }
        return sections;
    }

    static IEnumerable<string> Filled(JsonElement text) => Placeholder().Matches(text.GetString()!).Select(match => match.Value).Distinct().Order();

    /// <summary>Matches placeholders such as #NAME, $num and %name, but no percentages such as "50 %".</summary>
    [GeneratedRegex(@"[#$%][A-Za-z]\w*")]
    private static partial Regex Placeholder();

    void Write(string language, string text) => File.WriteAllText(Path.Combine(folder, language + ".txt"), text);
}
