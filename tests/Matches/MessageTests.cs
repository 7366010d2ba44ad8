namespace Vexillora.Matches.Tests;

/// <summary>Tests what players see of each other's moves.</summary>
public class MessageTests
{
    static string Told(MatchSimulator simulator, int userId) =>
        simulator.SentTo(userId, "info").Last() is var info ? $"{info["action"]} {info["userid"]} {info["value"]} {info["good"]}" : "";

    [Fact]
    public void Opponents_see_that_a_player_has_answered_but_not_what()
    {
        var simulator = new MatchSimulator();
        var guests = simulator.StartMatch(42, "WAR");
        simulator.RunUntil(2001, "SELECTION");
        guests[0].MakeMove();
        Assert.Equal(Told(simulator, 2001), Told(simulator, 2002));
        simulator.RunUntil(2001, "MCQANSWER");
        var right = guests[0].FindAnswer("right");
        guests[0].MakeMove();
        Assert.Equal(($"answer 2001 {right} 0", "answer 2001 -1 0"), (Told(simulator, 2001), Told(simulator, 2002)));
        guests[1].MakeMove();
        simulator.RunUntil(2001, "GQANSWER");
        guests[0].SendAction("guess", 77);
        Assert.Equal(("guess 2001 77 0", "guess 2001 -1 0"), (Told(simulator, 2001), Told(simulator, 2002)));
    }

    [Theory, InlineData(true, "0 0"), InlineData(false, "0 -1")]
    public void A_partner_sees_at_once_whether_the_answer_was_correct(bool knows, string fight)
    {
        var simulator = new MatchSimulator();
        var guests = simulator.StartMatch(12, "WAR");
        simulator.RunUntil(2001, _ => guests[0] is { Phase: "SELECTION", IsMoveAwaited: true });
        guests[0].MakeMove();
        simulator.RunUntil(2001, "MCQANSWER");
        var (right, wrong) = (guests[0].FindAnswer("right"), guests[0].FindAnswer("wrong"));
        guests[0].MakeMove(knows);
        Assert.Equal(($"answer 2001 {(knows ? right : wrong)} {right}", "answer 2001 " + fight), (Told(simulator, 2001), Told(simulator, 2002)));
    }

    [Fact]
    public void Moves_out_of_turn_are_ignored()
    {
        var simulator = new MatchSimulator();
        var guests = simulator.StartMatch(42, "WAR");
        simulator.RunUntil(2001, "SELECTION");
        var messages = simulator.Sent.Count;
        guests[1].MakeMove();
        guests[1].SendAction("select", guests[0].Available[0]);
        guests[0].SendAction("select", Enumerable.Range(1, 15).Except(guests[0].Available).First());
        guests[0].SendAction("answer", 1);
        guests[0].SendAction("ready");
        guests[0].SendAction("close");
        guests[0].SendAction("no such thing", int.MinValue, "?");
        simulator.Host.Act(4711, "select", 1, "");
        Assert.Equal(("SELECTION", messages), (guests[0].Phase, simulator.Sent.Count));
    }

    [Fact]
    public void Emotes_reach_all_players_and_a_question_can_be_reported_and_rated_once()
    {
        var simulator = new MatchSimulator();
        var guests = simulator.StartMatch(32, "WAR", people: 3);
        simulator.Host.Say(2001, "#TERID:7", 0);
        simulator.Host.Say(2001, new string('x', 5000), 0);
        simulator.Host.Say(4711, "hello", 0);
        foreach (var guest in guests) Assert.Equal(("#TERID:7", 2001), (simulator.SentTo(guest.Id, "message").Single()["message"]!.ToString(), (int)simulator.SentTo(guest.Id, "message").Single()["from"]!));

        simulator.RunUntil(2001, _ =>
        {
            foreach (var guest in guests) guest.MakeMove();
            return guests[0].Phase == "CHANGES";
        });
        foreach (var guest in guests)
            foreach (var action in (string[])["qrate", "qmark", "qrate", "qmark"]) guest.SendAction(action, 1, "3");
        var spectator = guests.Single(guest => (int)guest.Me["mcq_asked"]! == 0); // only he can rate the question
        Assert.Equal(guests.Select(guest => (guest.Id, "qmark3")).Append((spectator.Id, "qrate3")).Order(), simulator.Judged.Order());
    }

    [Fact]
    public void The_advisor_doesnt_repeat_explanations_in_later_matches()
    {
        var simulator = new MatchSimulator();
        var texts = new List<string>();
        simulator.OnSent = (id, message) =>
        {
            if (message["tut_msg"]?.ToString() is { Length: > 0 } text) texts.Add(text);
            new Guest(simulator, id).MakeMove();
        };
        for (var match = 1; match <= 3; match++)
        {
            simulator.Results.Clear();
            simulator.StartMatch(99, people: 1)[0].MakeMove();
            while (simulator.Host.Due is not null) simulator.Step();
        }
        Assert.True(texts.Count >= 5, $"only {texts.Count} steps");
        Assert.Equal(texts.Distinct(), texts);
    }

    [Fact]
    public void A_new_player_gets_explanations_in_his_first_match()
    {
        var simulator = new MatchSimulator();
        var guest = simulator.StartMatch(99, people: 1)[0];
        var steps = new List<string>();
        simulator.OnSent = (_, message) =>
        {
            if (message["tut_msg"]?.ToString() is { Length: > 0 } text) steps.Add(text);
            guest.MakeMove();
        };
        guest.MakeMove();
        simulator.RunUntil(2001, "RESULTS");
        Assert.Equal(steps.Distinct(), steps);
        Assert.True(steps.Count >= 5, $"only {steps.Count} steps");
        Assert.Equal(("short", "END", 0), (guest.Game["gamerule"]!.ToString(), guest.State, simulator.Results[2001].SeasonPoints));
    }

    [Theory]
    // Season points count fully in ranked matches (31), half in friendly ones (32), and not at all in practice (33). In a tournament (34), they depend
    // only on the player's place.
    [InlineData(31), InlineData(32), InlineData(33), InlineData(34)]
    public void Season_points_are_calculated_from_the_parts_of_the_result(int gameType)
    {
        var simulator = new MatchSimulator();
        var guest = simulator.StartMatch(gameType, "WAR/EASY", people: 1)[0];
        simulator.OnSent = (_, _) => guest.MakeMove();
        guest.MakeMove();
        simulator.RunUntil(2001, "RESULTS");
        var result = simulator.Results[2001];
        Assert.Equal((1, 2, 100, 36, 100), (result.Place, result.DailyScore, result.Gauges[0], result.Gauges[1], result.Gauges[2]));
        var full = 4 * result.Gauges[0] + result.Gauges[1] + 2 * result.Gauges[2] + 2 * result.Gauges[3] + result.Gauges[4];
        Assert.Equal(gameType switch { 31 => (int)Math.Round(full), 32 => (int)Math.Round(full / 2), 34 => 3, _ => 0 }, result.SeasonPoints);
        Assert.Equal(Enumerable.Repeat(true, (int)guest.Me["mcq_answ"]!), result.Answers.Select(answer => answer.IsRight));
        Assert.Equal(result.Gauges[3], (double)guest.Game["result"]!["points4"]!);
    }
}
