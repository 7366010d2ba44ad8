using Vexillora.Server.Company;
using Vexillora.Server.Matches;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Library;

/// <summary>
/// Makes up questions for players to review, as if computer players had written, improved or translated them. A third contain a mistake,
/// so that there is something to find. When all unpublished questions are used up, questions of the game are borrowed.
/// </summary>
sealed class ReviewGenerator(Realm realm, QuestionPool pool)
{
    const int OneFaultIn = 3;
    public static readonly string[] Faults = ["swap", "letter", "topic", "number", "twin"];

    readonly Random luck = realm.Options.Seed is { } seed ? new Random(seed) : new Random();

    /// <summary>Makes up a case of the given kind for a player; null if no question suits it. Tests can choose its question kind, mistake and reason.</summary>
    public Case? Write(string kind, Player reader, int questionKind = 0, string fault = "", string reason = "")
    {
        if (!realm.Options.ComputerPlayersAct) return null;
        var language = QuestionPool.LanguageOf(reader);
        if (kind == "reading") return reader.Has(Flags.Translator) ? Translate(reader, language, fault) : null;
        if (Pick(language, questionKind) is not { } truth) return null;
        var author = ComputerPlayers.First + luck.Next(ComputerPlayers.Count);
        var isFaulty = fault != "" || luck.Next(OneFaultIn) == 0;
        if (fault == "") fault = luck.Pick<string>(truth.IsGuess ? ["number", "letter", "topic"] : ["swap", "letter", "topic"]);
        var spoilt = Spoil(truth, fault);
        var one = new Case { Kind = kind, Language = language, Old = truth, Truth = truth, IsLent = !pool.IsHeldBack(truth) };
        switch (kind)
        {
            case "dupling":
                (one.Writer, one.New, one.Right) = (author, truth, "oldgood");
                one.Old = pool.Nearest(truth) ?? truth;
                if (isFaulty) (one.New, one.Right) = (one.Old with { Id = 0 }, "unfit");
                return one;
            case "testing":
                one.Writer = author;
                (one.Old, one.Right) = isFaulty ? (spoilt, "notgood") : (truth, "oldgood");
                return one;
            case "marking" when reason == "global" || reason == "" && reader.Has(Flags.Translator) && language != QuestionStore.English && luck.Next(2) == 0:
                (one.Reason, one.Truth) = ("global", null);
                return one;
            case "marking":
                (one.Old, one.Writer) = (spoilt, author);
                return one;
            case "voting" when reason == "unfit" || reason == "" && luck.Next(4) == 0:
                (one.Reason, one.Marker, one.New, one.Comment, one.Right, one.IsLent) = ("unfit", author, truth, Sentences.In(reader, "library unfit"), "oldgood", true);
                return one;
            case "voting":
                (one.Reason, one.Marker, one.Comment, one.IsLent) = ("newgood", author, Sentences.In(reader, "library " + fault), true);
                (one.Old, one.New, one.Right) = isFaulty ? (truth, spoilt, "oldgood") : (spoilt, truth, "newgood");
                return one;
            case "rating":
                (one.Marker, one.IsLent) = (author, true);
                (one.Old, one.New, one.Right) = isFaulty ? (truth, spoilt, "oldgood") : (spoilt, truth, "newgood");
                return one;
            default: return null;
        }
    }

    /// <summary>Makes up a case in which the player checks the English translation of a question; null if no question suits it.</summary>
    public Case? Translate(Player reader, string language, string fault = "")
    {
        var unread = pool.Translated(language).Where(pair => !reader.Library.Read.Contains(pair.Own.Id)).ToList();
        if (!realm.Options.ComputerPlayersAct || unread.Count == 0) return null;
        var (own, english) = luck.Pick(unread);
        reader.Library.Read.Add(own.Id);
        var isFaulty = fault != "" || luck.Next(OneFaultIn) == 0;
        if (fault == "") fault = luck.Pick<string>(["number", "letter"]);
        return new Case
        {
            Kind = "reading", Language = language, Reason = "global", Marker = ComputerPlayers.First + luck.Next(ComputerPlayers.Count), IsLent = true,
            Old = own, New = isFaulty ? Spoil(english, fault) : english, Right = isFaulty ? "unfit" : "oldgood",
        };
    }

    Question? Pick(string language, int kind)
    {
        var all = pool.In(language).Where(question => kind == 0 || QuestionForm.KindOf(question) == kind).ToList();
        if (all.Count == 0) return null;
        var fresh = all.Where(pool.IsHeldBack).ToList();
        return luck.Pick(fresh.Count > 0 ? fresh : all);
    }

    /// <summary>Returns a copy of a question with a typical mistake, such as two swapped letters.</summary>
    Question Spoil(Question question, string fault)
    {
        switch (fault)
        {
            case "swap" when !question.IsGuess: return question with { Answers = [question.Answers[1], question.Answers[0], .. question.Answers.Skip(2)] };
            case "number" when question.IsGuess: return question with { Good = question.Good + Math.Max(1, question.Good / 10) };
            case "topic": return question with { Topic = question.Topic % QuestionStore.Topics + 1 };
        }
        // Swaps two letters in the middle of the longest word.
        var word = question.Text.Split(' ').MaxBy(word => word.Length)!;
        bool CanSwap(int i) => i + 1 < word.Length && word[i] != word[i + 1] && char.IsLetter(word[i]) && char.IsLetter(word[i + 1]);
        var at = Enumerable.Range(1, Math.Max(1, word.Length - 2)).Where(CanSwap).DefaultIfEmpty(-1).Last();
        return at < 0 ? question with { Text = question.Text.TrimEnd('?') } : question with { Text = question.Text.Replace(word, $"{word[..at]}{word[at + 1]}{word[at]}{word[(at + 2)..]}") };
    }
}
