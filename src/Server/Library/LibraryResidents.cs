using System.Globalization;
using System.Text.Json.Nodes;
using Vexillora.Server.Company;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Library;

/// <summary>Residents give the verdicts that people wait for, one every two minutes, and look into what nobody else does.</summary>
sealed class LibraryResidents(Realm realm, Residents residents, ReviewDesk desk, QuestionPool pool, Tongue tongue) : IAtHurry, IAroundMatch
{
    const int Pause = 120, UntilTakenOver = 30 * 60;

    /// <summary>So long they leave a question to people who are here and could improve it.</summary>
    const int Courtesy = 10 * 60;

    static readonly Dictionary<string, string> Commands = new()
    {
        ["marking"] = "qmark_save", ["voting"] = "qvote_save", ["dupling"] = "qdupl_save", ["reading"] = "qread_save", ["testing"] = "qtest_save", ["rating"] = "qrate_save",
    };

    /// <summary>For whom they are at work.</summary>
    readonly HashSet<int> served = [];

    [After("qsend_save", 30, 90)]
    [After("qmark_save", 30, 90)]
    [After("qvote_save", 30, 90)]
    [After("qdupl_save", 30, 90)]
    [After("qread_save", 30, 90)]
    [After("qtest_save", 30, 90)]
    [After("qrate_save", 30, 90)]
    public void Begin(Player me, Deed deed)
    {
        if (served.Add(deed.For)) GoOn(me, deed);
    }

    public void GoOn(Player me, Deed deed)
    {
        served.Add(deed.For);
        if (Judge(deed.For)) residents.Plan(GoOn, Awake, deed.For, Pause);
        else if (desk.Unfinished(deed.For).Any()) residents.Plan(GoOn, Awake, deed.For, Courtesy); // it is in somebody's hands
        else served.Remove(deed.For);
    }

    /// <summary>Somebody who sees to it that the work goes on: whoever has begun it may be in bed by now.</summary>
    Player Awake => residents.All.First(resident => Life.IsAwake(resident.Id, realm.Calendar.Now, stays: UntilTakenOver));

    public void Sit(Player player) { }

    /// <summary>What a guest has reported is there for everybody whom the library lets in. Perhaps there is nobody.</summary>
    public void Return(Player player)
    {
        if (realm.Options.Company && desk.Refusal(player) != "" && desk.Unfinished(player.Id).Any() && served.Add(player.Id)) residents.Plan(GoOn, Awake, player.Id, UntilTakenOver);
    }

    /// <summary>All verdicts that anybody online waits for come at once.</summary>
    public void Hurry()
    {
        foreach (var player in realm.Online.Select(session => session.Player!.Id).ToArray())
            while (Judge(player, hurries: true)) { }
    }

    /// <summary>Gives one verdict; false when none can be given now.</summary>
    bool Judge(int player, bool hurries = false)
    {
        foreach (var one in desk.Unfinished(player))
            if ((hurries || !IsLeftToPeople(one)) && JudgeOf(one) is { } judge && Judge(one, judge)) return true;
        return false;
    }

    bool IsLeftToPeople(Case one) => one.Kind == "marking" && realm.Calendar.Now - one.Since < Courtesy
        && realm.Online.Any(session => session.Player is { } player && desk.Refusal(player) == "" && desk.Suits(player, one));

    Player? JudgeOf(Case one) => residents.All
        .Where(resident => QuestionPool.LanguageOf(resident) == one.Language && one.IsOpenTo(resident.Id, realm.Calendar.Now)).Skip(one.Verdicts.Count * 3 % 20).FirstOrDefault();

    bool Judge(Case one, Player judge)
    {
        desk.Hand(judge, one);
        var answer = one.Kind == "marking" ? Improve(one, judge) : new JsonObject { ["vote"] = one.Right != "" ? one.Right : Opinion(one) };
        if (answer is null)
        {
            desk.Drop(one);
            return true;
        }
        answer["qid"] = one.Id;
        return residents.Send(judge, Commands[one.Kind], answer) == "";
    }

    /// <summary>Of what players write they only know how it should look.</summary>
    string Opinion(Case one) => one.Kind switch
    {
        "dupling" => one.New!.Letters == one.Old.Letters ? "unfit" : "oldgood",
        "testing" => IsTidy(one.Old) ? "oldgood" : "notgood",
        "reading" => IsTidy(one.New!) && one.New!.Letters != one.Old.Letters && !tongue.IsHalfDone(one.Old, one.New) ? "oldgood" : "unfit",
        "voting" when one.Reason == "unfit" => IsTidy(one.Old) ? "oldgood" : "notgood",
        "voting" => IsTidy(one.New!) ? "newgood" : "oldgood",
        _ => "newgood",
    };

    static bool IsTidy(Question question) => Tidy(question).Text == question.Text;

    /// <summary>Begins like a sentence and ends like one, if there is room for the mark.</summary>
    static Question Tidy(Question question)
    {
        var text = question.Text;
        if (char.IsLower(text[0])) text = char.ToUpper(text[0], CultureInfo.GetCultureInfo(question.Language == "tr" ? "tr" : "")) + text[1..]; // "i" becomes "İ" there
        return question with { Text = char.IsLetterOrDigit(text[^1]) && text.Length < QuestionForm.LongestQuestion ? text + "?" : text };
    }

    JsonObject? Improve(Case one, Player judge)
    {
        var better = one.Truth ?? Tidy(one.Old);
        if (one.Reason == "global" || better.Says(one.Old) || pool.HasTwin(better) && better.Letters != one.Old.Letters) return null;
        var answer = QuestionForm.Write(better);
        answer["reason"] = "newgood";
        answer["comment"] = Sentences.In(judge, "library letter");
        return answer;
    }
}
