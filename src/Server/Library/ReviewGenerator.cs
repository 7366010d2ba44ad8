using Vexillora.Server.Matches;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Simulation;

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
                one.Writer = author;
                one.Old = pool.Nearest(truth) ?? truth;
                one.New = isFaulty ? one.Old with { Id = 0 } : truth;
                one.Right = isFaulty ? "unfit" : "oldgood";
                return one;
            case "testing":
                one.Writer = author;
                (one.Old, one.Right) = isFaulty ? (spoilt, "notgood") : (truth, "oldgood");
                return one;
            case "marking" when IsTranslationNeeded():
                (one.Reason, one.Truth) = ("global", null);
                return one;
            case "marking":
                (one.Old, one.Writer) = (spoilt, author);
                return one;
            case "voting" when reason == "unfit" || reason == "" && luck.Next(4) == 0:
                one.Reason = "unfit";
                one.Marker = author;
                one.New = truth;
                one.Comment = Sentences.In(reader, "library unfit");
                one.Right = "oldgood";
                one.IsLent = true;
                return one;
            case "voting":
                one.Reason = "newgood";
                one.Marker = author;
                one.Comment = Sentences.In(reader, "library " + fault);
                one.IsLent = true;
                SetVersions();
                return one;
            case "rating":
                one.Marker = author;
                one.IsLent = true;
                SetVersions();
                return one;
            default: return null;
        }

        bool IsTranslationNeeded()
        {
            if (reason != "") return reason == "global";
            return reader.Has(Flags.Translator) && language != QuestionStore.English && luck.Next(2) == 0;
        }

        void SetVersions()
        {
            one.Old = isFaulty ? truth : spoilt;
            one.New = isFaulty ? spoilt : truth;
            one.Right = isFaulty ? "oldgood" : "newgood";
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
        if (at < 0) return question with { Text = question.Text.TrimEnd('?') };
        var misspelt = $"{word[..at]}{word[at + 1]}{word[at]}{word[(at + 2)..]}";
        return question with { Text = question.Text.Replace(word, misspelt) };
    }
}
