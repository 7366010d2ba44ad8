using Vexillora.Server.Matches;
using Vexillora.Server.Questions;

namespace Vexillora.Matches.Tests;

public sealed class QuestionTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("questions").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    QuestionStore Load(string text, string language = "us", string file = "01-history.txt")
    {
        Directory.CreateDirectory(Path.Combine(folder, language));
        File.WriteAllText(Path.Combine(folder, language, file), text);
        return QuestionStore.Load(folder);
    }

    [Fact]
    public void A_file_can_contain_both_kinds_of_questions()
    {
        var store = Load("# a note\n? Which?\n+ this\n- that\n- those\n- these\n\n\n? When?\n= 1903\n\n? How many?\n= 12\n~ 2.5\n");
        var had = new HashSet<Question>();
        Assert.Equal(["this", "that", "those", "these"], store.Choose(false, "us", 0, had, new Random(1)).Answers);
        var guesses = Enumerable.Range(0, 2).Select(seed => store.Choose(true, "us", 0, had, new Random(seed))).OrderBy(guess => guess.Good);
        Assert.Equal([(12, 2.5), (1903, 40)], guesses.Select(guess => (guess.Good, guess.Spread)));
    }

    [Theory]
    [InlineData("? Which?\n+ this\n- that\n- those\n", 1, "three")]
    [InlineData("\n? Which?\n+ this\n- that\n- this\n- these\n", 2, "same")]
    [InlineData("? When?\n= about 1900\n", 2, "whole number")]
    [InlineData("? When?\n= 1900\n~ 0\n", 3, "above 0")]
    [InlineData("? When?\n=1900\n", 2, "expected")]
    public void An_error_names_its_file_and_line(string text, int line, string what)
    {
        var fault = Assert.Throws<InvalidDataException>(() => Load(text));
        Assert.StartsWith($"us/01-history.txt:{line}: ", fault.Message);
        Assert.Contains(what, fault.Message);
    }

    [Fact]
    public void After_a_restart_any_question_can_come_first()
    {
        Load(string.Join('\n', Enumerable.Range(1, 30).Select(number => $"? n{number}\n= {number}\n")));
        var first = Enumerable.Range(0, 300).Select(seed => QuestionStore.Load(folder).Choose(true, "us", 0, new HashSet<Question>(), new Random(seed)).Good);
        Assert.Equal(30, first.Distinct().Count());
    }

    [Fact]
    public void A_match_prefers_its_own_questions()
    {
        var store = Load("? game\n= 1\n");
        Question own = new(QuestionSource.OwnTopic, "hu", "own", [], 5), tenger = new(2, "hu", "tenger", [], 7), sea = new(2, "us", "sea", [], 7);
        Assert.Equal("own", Ask(100, [own]));
        Assert.Equal("game", Ask(100, [own], had: own));
        Assert.Equal("sea", Ask(100, [tenger, sea]));
        Assert.Equal("game", Ask(0, [sea]));

        string Ask(int share, Question[] shelf, params Question[] had) =>
            new QuestionSource { Groups = [(shelf, share)] }.Choose(store, guess: true, "us", 0, had.ToHashSet(), new Random(1)).Text;
    }

    [Fact]
    public void Players_of_international_English_are_asked_the_questions_of_a_list()
    {
        var simulator = new MatchSimulator(); // all its players have this language
        var source = new QuestionSource { Groups = [([new Question(2, "us", "How deep is the sea?", [], Good: 100)], 100)] };
        simulator.Host.Open(new MatchPlan(42) { People = [2001], Map = "cz", Source = source });
        Assert.Equal("How deep is the sea?", simulator.RunUntil(2001, "GQANSWER")["question"]!["question"]!.ToString());
    }

    [Fact]
    public void Questions_in_the_players_language_come_first_and_none_is_repeated_too_soon()
    {
        string Many(string mark) => string.Join('\n', Enumerable.Range(1, 6).Select(number => $"? {mark}{number}\n= {number}\n"));
        Load(Many("en"));
        Load(Many("art"), file: "06-art.txt");
        var store = Load(Many("hu"), "hu");
        var had = new HashSet<Question>(ReferenceEqualityComparer.Instance);
        var questions = new List<string>();
        for (var count = 0; count < 12; count++)
        {
            var question = store.Choose(true, "hu", 1, had, new Random(count));
            had.Add(question);
            questions.Add(question.Text);
        }
        Assert.All(questions[..6], text => Assert.StartsWith("hu", text));
        Assert.All(questions[6..], text => Assert.StartsWith("en", text));
        Assert.Equal(12, questions.Distinct().Count());
    }
}
