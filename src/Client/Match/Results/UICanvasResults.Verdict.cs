namespace Vexillora.Client.Match;

/// <summary>
/// Part of the results page that shows how the match has ended: a headline, who has won and by how much, and the advisor's praise for a first
/// victory.
/// </summary>
public sealed partial class UICanvasResults
{
    /// <summary>
    /// Beginning of the name of the setting that tells whether a player was congratulated on his first victory. His user id follows.
    /// </summary>
    const string FirstVictory = "first_victory_";
    /// <summary>Seconds before the advisor congratulates the player on his first victory.</summary>
    const double PraiseDelay = 2.5;

    Text Title = null!, verdict = null!;
    Element Headline = null!, Summary = null!;
    Icon Medal = null!;

    /// <summary>
    /// Id of the last match whose result was announced, plus 1; 0 for none. Prevents the animations from being repeated when the page is
    /// redrawn.
    /// </summary>
    long announcedMatch;

    /// <summary>Whether the advisor congratulates the player, so that no other notice appears at the same time.</summary>
    bool isPraised;

    static GamePlayer? Me => GameEngineV2Main.myPlayer;
    static bool IsCoop => Game.gamerule == "coop";
    static GamePlayer Winner => Game.Seats.Where(player => player.place == 1).DefaultIfEmpty(Game.Seats.MaxBy(player => player.points)!).First();
    static bool IsVictory => Me is { place: 1 } && !Result.early_leave;

    void DrawVerdict()
    {
        var isThree = Game.gamerule is "short" or "long";
        var (title, metal) = Me switch
        {
            _ when Result.early_leave => ("result_left", ""),
            null => ("result_over", "gold"),
            { place: 1 } => ("result_won", "gold"),
            { place: 2 } when isThree => ("result_second", "silver"),
            _ when isThree => ("result_third", "bronze"),
            _ => ("result_lost", ""),
        };
        Title.Value = Lang.Get(title);
        Headline.Tint = metal switch { "gold" => "gold.lo", "silver" => "teal", "bronze" => "bronze", _ => "common" };
        Medal.SetActive(metal != "");
        if (metal != "") Medal.IconName = $"results/{Game.gamerule}_{metal}";
        verdict.Value = Result.early_leave ? "" : DescribeResult();
        Summary.SetActive(!Result.early_leave);

        if (announcedMatch == Game.gameid + 1) return;
        announcedMatch = Game.gameid + 1;
        GameClient.Interface.IgnoreInputBriefly(); // ignores clicks that were meant for the last question
        Headline.Scale = .4f;
        Headline.ScaleTo(1, .5).With(Ease.OutBack);
        if (!IsVictory) return;
        SoundManager.Play(SoundManager.instance.szintlepes_pajzs_megjelenik_fx);
        World.Tweens.Start(Headline, new Sequence().Wait(.4).Call(() => Particles.Play(Headline, "confetti")));
        isPraised = IsFirstVictory();
        if (isPraised) CallLater(nameof(PraiseFirstVictory), PraiseDelay);
    }

    /// <summary>Returns a sentence that says who has won, and by how much.</summary>
    static string DescribeResult()
    {
        if (IsCoop)
        {
            var text = Lang.Get(Me is not null && Me == Game.p3 ? "result_coop_lord" : "result_coop");
            return text.With("#OURS", Number(Game.p1.points + Game.p2.points)).With("#LORDS", Number(Game.p3?.points ?? 0));
        }
        var winner = Winner;
        // With equal points, the place decides, as it does on the podium.
        var next = Game.Seats.Where(player => player != winner && player.userid != 0).OrderByDescending(player => player.points).ThenBy(player => player.place).First();
        // The others may still be playing after the player's castle has fallen, so this text only says who is in the lead.
        if (Me is { place: > 1, points: 0 }) return Say("result_castle_lost", winner, winner.points);
        var rival = Me is null || Me == winner ? next : Me;
        var lead = winner.points - rival.points;
        if (Me == winner) return lead <= 0 ? Say("result_even_won", rival, winner.points) : Say("result_ahead", rival, lead);
        if (lead <= 0) return Say("result_even", winner, winner.points);
        return Say(Me is null ? "result_wins" : "result_behind", winner, lead);

        static string Say(string key, GamePlayer who, int points)
        {
            var name = GameEngineV2Main.is_tournament ? who.RealName : who.name;
            return Lang.Get(key).With("#NUM", Number(points)).With("#NAME", name);
        }
    }

    static string Number(int points) => CoopUtil.FormatNumbers(points);

    /// <summary>
    /// Whether this is the player's first victory: his account has no other in ranked matches, and he hasn't been congratulated yet.
    /// </summary>
    static bool IsFirstVictory()
    {
        if (Game.gamerule == "duel_massgame" || Storage.Settings.Has(FirstVictory + Main.myData["userid"].Int)) return false;
        string[] rules = ["short", "long", "coop", "duel"];
        return rules.Sum(rule => Main.myData["stats"][$"ranked_{rule}_2star"].Int) <= 1;
    }

    void PraiseFirstVictory()
    {
        Storage.Settings.Set(FirstVictory + Main.myData["userid"].Int, 1);
        var words = Lang.Get("result_first_victory") + (GameEngineV2Main.is_practice ? "\n" + Lang.Get("game_end_practice") : "");
        TutorialV2.Show(new TutorialV2DefaultData { id = "praise", message = words, character = "ADVISOR_CLAP" }, false);
    }
}
