using System.Globalization;
using System.Text.Json.Nodes;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Simulation;

namespace Vexillora.Server.Library;

/// <summary>
/// Lets computer players review questions when people are waiting for the result, with one vote every two minutes. They also improve reported
/// questions if no person does.
/// </summary>
sealed class LibraryComputerPlayers(Realm realm, ComputerPlayers computerPlayers, ReviewManager reviews, QuestionPool pool, TranslationCheck translationCheck)
    : IFastForward, IMatchObserver
{
    const int VoteInterval = 120, TakeOverDelay = 30 * 60; // in seconds

    /// <summary>Seconds that online players have to improve a question before a computer player does it.</summary>
    const int TimeForPeople = 10 * 60;

    /// <summary>By kind of review: the command with which a player sends his result.</summary>
    static readonly Dictionary<string, string> Commands = new()
    {
        ["marking"] = "qmark_save",
        ["voting"] = "qvote_save",
        ["dupling"] = "qdupl_save",
        ["reading"] = "qread_save",
        ["testing"] = "qtest_save",
        ["rating"] = "qrate_save",
    };

    /// <summary>Ids of players who have written, reported or reviewed questions that computer players are now reviewing as well.</summary>
    readonly HashSet<int> servedPlayers = [];

    /// <summary>Lets computer players begin to vote on the questions that a person has written or reviewed.</summary>
    [RespondTo("qsend_save", 30, 90)]
    [RespondTo("qmark_save", 30, 90)]
    [RespondTo("qvote_save", 30, 90)]
    [RespondTo("qdupl_save", 30, 90)]
    [RespondTo("qread_save", 30, 90)]
    [RespondTo("qtest_save", 30, 90)]
    [RespondTo("qrate_save", 30, 90)]
    public void Begin(Player actor, PlannedAction action)
    {
        if (servedPlayers.Add(action.For)) GoOn(actor, action);
    }

    /// <summary>Lets a computer player vote on a question that a person has written or reviewed, and plans the next vote.</summary>
    public void GoOn(Player actor, PlannedAction action)
    {
        servedPlayers.Add(action.For);
        if (ReviewNext(action.For)) computerPlayers.Plan(GoOn, AwakePlayer, action.For, VoteInterval);
        else if (reviews.Unfinished(action.For).Any()) computerPlayers.Plan(GoOn, AwakePlayer, action.For, TimeForPeople); // a person may be working on it
        else servedPlayers.Remove(action.For);
    }

    /// <summary>A computer player who will be awake for the next half hour. Actions that are planned for sleeping ones are delayed.</summary>
    Player AwakePlayer => computerPlayers.All.First(player => SimulatedLife.IsAwake(player.Id, realm.Calendar.Now, forSeconds: TakeOverDelay));

    public void OnMatchStart(Player player) { }

    /// <summary>
    /// If a player has reported questions in a match, but may not review questions himself (a guest, for example), computer players improve them.
    /// </summary>
    public void OnMatchLeft(Player player)
    {
        if (!realm.Options.ComputerPlayersAct || reviews.Refusal(player) == "") return;
        if (reviews.Unfinished(player.Id).Any() && servedPlayers.Add(player.Id)) computerPlayers.Plan(GoOn, AwakePlayer, player.Id, TakeOverDelay);
    }

    /// <summary>
    /// For tests: lets computer players immediately give all missing votes on questions that online players have written or reviewed.
    /// </summary>
    public void FastForward()
    {
        foreach (var player in realm.Online.Select(session => session.Player!.Id).ToArray())
            while (ReviewNext(player, hurries: true)) { }
    }

    /// <summary>
    /// Lets a computer player improve, or vote on, one of the questions that the given player has written or reviewed. Returns false if there is none
    /// at the moment.
    /// </summary>
    /// <param name="hurries">
    /// Whether computer players improve questions at once, instead of first leaving them to online players for ten minutes.
    /// </param>
    bool ReviewNext(int player, bool hurries = false)
    {
        foreach (var review in reviews.Unfinished(player))
        {
            if (!hurries && IsLeftToPeople(review)) continue;
            if (FindReviewer(review) is { } reviewer && CompleteReview(review, reviewer)) return true;
        }
        return false;
    }

    bool IsLeftToPeople(QuestionReview review) => review.Kind == "marking" && realm.Calendar.Now - review.Since < TimeForPeople
        && realm.Online.Any(session => session.Player is { } player && reviews.Refusal(player) == "" && reviews.IsSuitable(player, review));

    Player? FindReviewer(QuestionReview review) => computerPlayers.All
        .Where(player => QuestionPool.LanguageOf(player) == review.Language && review.IsOpenTo(player.Id, realm.Calendar.Now))
        .Skip(review.Verdicts.Count * 3 % 20).FirstOrDefault();

    bool CompleteReview(QuestionReview review, Player reviewer)
    {
        reviews.Assign(reviewer, review);
        var answer = review.Kind == "marking" ? Improve(review, reviewer) : Vote(review);
        if (answer is null)
        {
            reviews.EndUnchanged(review);
            return true;
        }
        answer["qid"] = review.Id;
        return computerPlayers.Send(reviewer, Commands[review.Kind], answer) == "";
    }

    /// <summary>Returns the parameters of the command with which a computer player votes on a question.</summary>
    JsonObject Vote(QuestionReview review) => new() { ["vote"] = review.Right != "" ? review.Right : ChooseVote(review) };

    /// <summary>Chooses a vote on what a person has written. Computer players know only how a question should look, not whether it is right.</summary>
    string ChooseVote(QuestionReview review) => review.Kind switch
    {
        "dupling" => review.New!.Letters == review.Old.Letters ? "unfit" : "oldgood",
        "testing" => IsTidy(review.Old) ? "oldgood" : "notgood",
        "reading" => IsTranslated(review.Old, review.New!) ? "oldgood" : "unfit",
        "voting" when review.Reason == "unfit" => IsTidy(review.Old) ? "oldgood" : "notgood",
        "voting" => IsTidy(review.New!) ? "newgood" : "oldgood",
        _ => "newgood",
    };

    bool IsTranslated(Question old, Question translation) =>
        IsTidy(translation) && translation.Letters != old.Letters && !translationCheck.IsHalfDone(old, translation);

    static bool IsTidy(Question question) => Tidy(question).Text == question.Text;

    /// <summary>
    /// Corrects the form of a question: adds a capital letter at the beginning and, if there is room, missing punctuation at the end.
    /// </summary>
    static Question Tidy(Question question)
    {
        var text = question.Text;
        var culture = CultureInfo.GetCultureInfo(question.Language == "tr" ? "tr" : ""); // in Turkish, "i" becomes "İ"
        if (char.IsLower(text[0])) text = char.ToUpper(text[0], culture) + text[1..];
        if (char.IsLetterOrDigit(text[^1]) && text.Length < QuestionForm.MaxQuestionLength) text += "?";
        return question with { Text = text };
    }

    /// <summary>
    /// Lets a computer player improve a question. Returns the parameters of the command that sends the improved version; null if he can't improve it.
    /// </summary>
    JsonObject? Improve(QuestionReview review, Player reviewer)
    {
        var better = review.Truth ?? Tidy(review.Old);
        if (review.Reason == "global" || better.HasSameContent(review.Old)) return null;
        if (better.Letters != review.Old.Letters && pool.HasTwin(better)) return null;
        var answer = QuestionForm.Write(better);
        answer["reason"] = "newgood";
        answer["comment"] = Sentences.In(reviewer, "library letter");
        return answer;
    }
}
