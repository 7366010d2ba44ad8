using System.Globalization;

namespace Vexillora.Server.Questions;

/// <summary>Reads text files that contain the questions of one topic.</summary>
static class QuestionFile
{
    // A multiple-choice question, and an estimation question. The line with "~" is optional: it tells by how much people's guesses are typically
    // wrong. So is the line with "@": it names public question lists to which the question belongs.
    //
    //     ? Which is the largest ocean?
    //     + Pacific
    //     - Atlantic
    //     - Indian Ocean
    //     - Arctic Ocean
    //
    //     ? How many metres deep is the deepest place in the sea?
    //     = 10935
    //     ~ 2000
    //     @ sea sky
    public static IReadOnlyList<Question> Read(string path, int topic, string language)
    {
        var questions = new List<Question>();
        var block = new List<(int Number, char Mark, string Text)>();
        foreach (var (index, line) in File.ReadLines(path).Append("").Index())
        {
            var number = index + 1;
            if (line.StartsWith('#')) continue;
            if (!string.IsNullOrWhiteSpace(line)) block.Add(ParseLine(path, number, line));
            else if (block.Count > 0)
            {
                questions.Add(Parse(path, topic, language, block));
                block.Clear();
            }
        }
        return questions;
    }

    static (int Number, char Mark, string Text) ParseLine(string path, int number, string line)
    {
        var text = line.Length > 2 ? line[2..].Trim() : "";
        if (!"?+-=~@".Contains(line[0]) || line.Length < 2 || line[1] != ' ' || text == "")
            throw FormatError(path, number, "expected \"? \", \"+ \", \"- \", \"= \", \"~ \" or \"@ \" and a text");
        return (number, line[0], text);
    }

    static Question Parse(string path, int topic, string language, List<(int Number, char Mark, string Text)> block)
    {
        if (block[^1].Mark == '@') return Parse(path, topic, language, block[..^1]) with { Lists = block[^1].Text.Split(' ') };
        var text = block[0].Text;
        switch (string.Concat(block.Select(line => line.Mark)))
        {
            case "?+---":
                string[] answers = [.. block.Skip(1).Select(line => line.Text)];
                if (answers.Distinct(StringComparer.OrdinalIgnoreCase).Count() < answers.Length)
                    throw FormatError(path, block[0].Number, "two answers are the same");
                return new Question(topic, language, text, answers);
            case "?=" or "?=~":
                if (!int.TryParse(block[1].Text, NumberStyles.None, CultureInfo.InvariantCulture, out var good))
                    throw FormatError(path, block[1].Number, "the answer must be a whole number of 0 or more, digits only");
                var spread = Question.UsualSpread(good);
                if (block.Count == 3 && (!double.TryParse(block[2].Text, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out spread) || spread <= 0))
                    throw FormatError(path, block[2].Number, "the spread must be a number above 0");
                return new Question(topic, language, text, [], good, spread);
            default:
                throw FormatError(path, block[0].Number, "a question needs one \"+\" and three \"-\" answers in this order, or a \"=\" number and perhaps a \"~\" spread");
        }
    }

    static InvalidDataException FormatError(string path, int line, string problem) =>
        new($"{Path.GetFileName(Path.GetDirectoryName(path))}/{Path.GetFileName(path)}:{line}: {problem}.");
}
