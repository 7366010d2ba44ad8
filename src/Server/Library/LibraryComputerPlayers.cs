using System.Globalization;
using System.Text.Json.Nodes;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Simulation;

namespace Vexillora.Server.Library;

/// <summary>
/// Lets computer players review questions when people are waiting for the result: one vote every two minutes. They also improve reported
/// questions if no person does.
/// </summary>
sealed class LibraryComputerPlayers(Realm realm, ComputerPlayers computerPlayers, ReviewDesk desk, QuestionPool pool, TranslationCheck translationCheck)
    : IFastForward, IAroundMatch
{
    const int Pause = 120, UntilTakenOver = 30 * 60;

    /// <summary>Seconds for which computer players leave a question to people who are online and could improve it.</summary>
    const int Courtesy = 10 * 60;

    static readonly Dictionary<string, string> Commands = new()
    {
        ["marking"] = "qmark_save",
        ["voting"] = "qvote_save",
        ["dupling"] = "qdupl_save",
        ["reading"] = "qread_save",
        ["testing"] = "qtest_save",
        ["rating"] = "qrate_save",
    };

    /// <summary>Ids of the players for whose questions computer players are voting now.</summary>
    readonly HashSet<int> served = [];

    [RespondTo("qsend_save", 30, 90)]
    [RespondTo("qmark_save", 30, 90)]
    [RespondTo("qvote_save", 30, 90)]
    [RespondTo("qdupl_save", 30, 90)]
    [RespondTo("qread_save", 30, 90)]
    [RespondTo("qtest_save", 30, 90)]
    [RespondTo("qrate_save", 30, 90)]
    public void Begin(Player me, PlannedAction action)
    {
        if (served.Add(action.For)) GoOn(me, action);
    }

    public void GoOn(Player me, PlannedAction action)
    {
        served.Add(action.For);
        if (Judge(action.For)) computerPlayers.Plan(GoOn, Awake, action.For, Pause);
        else if (desk.Unfinished(action.For).Any()) computerPlayers.Plan(GoOn, Awake, action.For, Courtesy); // a person may be working on it
        else served.Remove(action.For);
    }

    /// <summary>Gets a computer player who stays awake for at least half an hour, to continue the work of one who may fall asleep.</summary>
    Player Awake => computerPlayers.All.First(resident => SimulatedLife.IsAwake(resident.Id, realm.Calendar.Now, stays: UntilTakenOver));

    public void OnMatchStart(Player player) { }

    /// <summary>If a player who may not review questions has reported one in a match, plans that computer players improve it in case nobody else does.</summary>
    public void OnMatchLeft(Player player)
    {
        if (!realm.Options.ComputerPlayersAct || desk.Refusal(player) == "") return;
        if (desk.Unfinished(player.Id).Any() && served.Add(player.Id)) computerPlayers.Plan(GoOn, Awake, player.Id, UntilTakenOver);
    }

    /// <summary>Gives at once all votes that are missing on questions that online players have written, improved or reported.</summary>
    public void FastForward()
    {
        foreach (var player in realm.Online.Select(session => session.Player!.Id).ToArray())
            while (Judge(player, hurries: true)) { }
    }

    /// <summary>Lets a computer player vote on, or improve, one of the questions whose result a player is waiting for. Returns false if there is none now.</summary>
    bool Judge(int player, bool hurries = false)
    {
        foreach (var one in desk.Unfinished(player))
        {
            if (!hurries && IsLeftToPeople(one)) continue;
            if (JudgeOf(one) is { } judge && Judge(one, judge)) return true;
        }
        return false;
    }

    bool IsLeftToPeople(Case one) => one.Kind == "marking" && realm.Calendar.Now - one.Since < Courtesy
        && realm.Online.Any(session => session.Player is { } player && desk.Refusal(player) == "" && desk.Suits(player, one));

    Player? JudgeOf(Case one) => computerPlayers.All
        .Where(resident => QuestionPool.LanguageOf(resident) == one.Language && one.IsOpenTo(resident.Id, realm.Calendar.Now))
        .Skip(one.Verdicts.Count * 3 % 20).FirstOrDefault();

    bool Judge(Case one, Player judge)
    {
        desk.Assign(judge, one);
        var answer = one.Kind == "marking" ? Improve(one, judge) : Vote(one);
        if (answer is null)
        {
            desk.Drop(one);
            return true;
        }
        answer["qid"] = one.Id;
        return computerPlayers.Send(judge, Commands[one.Kind], answer) == "";
    }

    JsonObject Vote(Case one) => new() { ["vote"] = one.Right != "" ? one.Right : Opinion(one) };

    /// <summary>Chooses a vote on what a person has written. Computer players know only how a question should look, not whether it is right.</summary>
    string Opinion(Case one) => one.Kind switch
    {
        "dupling" => one.New!.Letters == one.Old.Letters ? "unfit" : "oldgood",
        "testing" => IsTidy(one.Old) ? "oldgood" : "notgood",
        "reading" => IsTranslated(one.Old, one.New!) ? "oldgood" : "unfit",
        "voting" when one.Reason == "unfit" => IsTidy(one.Old) ? "oldgood" : "notgood",
        "voting" => IsTidy(one.New!) ? "newgood" : "oldgood",
        _ => "newgood",
    };

    bool IsTranslated(Question old, Question translation) =>
        IsTidy(translation) && translation.Letters != old.Letters && !translationCheck.IsHalfDone(old, translation);

    static bool IsTidy(Question question) => Tidy(question).Text == question.Text;

    /// <summary>Corrects the form of a question: a capital letter at the beginning, and a question mark at the end if there is room.</summary>
    static Question Tidy(Question question)
    {
        var text = question.Text;
        var culture = CultureInfo.GetCultureInfo(question.Language == "tr" ? "tr" : ""); // in Turkish, "i" becomes "İ"
        if (char.IsLower(text[0])) text = char.ToUpper(text[0], culture) + text[1..];
        if (char.IsLetterOrDigit(text[^1]) && text.Length < QuestionForm.LongestQuestion) text += "?";
        return question with { Text = text };
    }

    JsonObject? Improve(Case one, Player judge)
    {
        var better = one.Truth ?? Tidy(one.Old);
        if (one.Reason == "global" || better.HasSameContent(one.Old)) return null;
        if (better.Letters != one.Old.Letters && pool.HasTwin(better)) return null;
        var answer = QuestionForm.Write(better);
        answer["reason"] = "newgood";
        answer["comment"] = Sentences.In(judge, "library letter");
        return answer;
    }
}
