/*
 * Starts matches by request or by test order, plays them through the protocol, and then checks
 * results, questions, saved scores and rewards. PlayToTheEnd is the core: it merges the game
 * messages into one picture, lets Move react to it, and has AdvanceSecond push the simulated clock
 * on. Time passes only when a test advances it, so requests that wait for a reply also serve to
 * bring client and server into step before and after. DropUnread separates the messages of one
 * stage from those of the next.
 */
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Tests;

/// <summary>Plays whole matches on a real server, with a test client that knows only the protocol.</summary>
public class MatchTests
{
    /// <summary>
    /// Both are simulated time, so the limit of twenty minutes is 1200 steps of the clock, however
    /// long the test really runs.
    /// </summary>
    static readonly TimeSpan Step = TimeSpan.FromSeconds(1), Longest = TimeSpan.FromMinutes(20);

    [Theory]
    [InlineData(33), InlineData(23), InlineData(13), InlineData(43), InlineData(99), InlineData(31)]
    public async Task A_match_can_be_played_from_the_first_message_to_the_end(int gameType)
    {
        await using var testServer = await TestServer.Open();
        await using var player = await TestClient.Guest(testServer.Server);
        player.DropUnread();
        Assert.Equal("", await player.GetError("startgame", ("gametype", gameType)));
        if (gameType == 31)
        {
            // If no other player is online, the match can start at once against computer players.
            Assert.True((bool)(await player.ReceiveNext("info"))["robot"]!);
            Assert.Equal("", await player.GetError("startrobot"));
        }

        var (picture, states) = await PlayToTheEnd(testServer, player);
        // Except works on sets: it removes REST and DRAW and also repeated states. START, BASES,
        // AREAS, WAR, REST, WAR, END would become START, BASES, AREAS, WAR, END, so this checks
        // the order in which states first appear.
        Assert.Equal(["START", "BASES", "AREAS", "WAR", "END"], states.Except(["REST", "DRAW"]));
        Assert.True((int)FindOwnSeat(picture, player)["mcq_answ"]! > 0);
        player.DropUnread();
        // The flag doesn't matter here; the request is a way to get a fresh mydata message with
        // the scores after the match. AdvanceSecond left the flag true, so false is a real change.
        await player.GetError("setflag", ("flag", "parchment_map"), ("state", false));
        await player.ReceiveNext("mydata");
        // Of the game types tried here, only 31 is expected to add season points; the others must
        // leave the daily score at zero.
        Assert.Equal(gameType == 31 ? (int)picture["result"]!["season_points"]! : 0, (int)player.MyData["scores"]!["daily_season_points"]!);
        await player.Send("action", ("action", "close"), ("value", 0));
        // Other info messages may come first, so they are read and ignored until the server
        // confirms that the game is closed.
        while ((string?)(await player.ReceiveNext("info"))["info"] != "gameclosed") { }
    }

    [Fact]
    public async Task Two_matches_in_a_row_ask_nothing_twice_and_only_in_the_players_language()
    {
        await using var testServer = await TestServer.Open();
        await using var player = await TestClient.Guest(testServer.Server, Array.IndexOf(Languages.Ids, "cz"));
        // Both matches add to the same list, so the check for duplicates also finds a question of
        // the first match that returns in the second.
        var questions = new List<string>();
        for (var match = 0; match < 2; match++)
        {
            Assert.Equal("", await player.GetError("startgame", ("gametype", 21)));
            Assert.Equal("", await player.GetError("startrobot"));
            await PlayToTheEnd(testServer, player, questions: questions);
            await player.Send("action", ("action", "close"), ("value", 0));
            while ((string?)(await player.ReceiveNext("info"))["info"] != "gameclosed") { }
            // Leftover game messages of the first match would otherwise be merged into the new
            // picture of the second.
            player.DropUnread();
        }

        // Without a minimum, the two checks below would also pass on an empty list. If it fails,
        // the message lists the questions that were asked.
        Assert.True(questions.Count > 20, string.Join('\n', questions));
        Assert.Distinct(questions);
        var czech = QuestionStore.Read(Path.Combine(AppContext.BaseDirectory, "Questions", "Data")).Where(question => question.Language == "cz").Select(question => question.Text);
        Assert.Empty(questions.Except(czech));
    }

    [Fact]
    public async Task A_locked_database_or_a_wrong_clock_doesnt_lose_a_players_results()
    {
        await using var testServer = await TestServer.Open();
        await using var player = await TestClient.Guest(testServer.Server);
        // Known starting values let the end of the test tell kept results from lost ones: a streak
        // of 5 days and 700 points.
        testServer.Server.ExecuteTestOrder(new JsonObject
        {
            ["do"] = "player", ["userid"] = player.UserId,
            ["set"] = new JsonObject { ["Streak"] = new JsonObject { ["Days"] = 5 }, ["Season"] = new JsonObject { ["Points"] = 700, ["Best"] = 700 } },
        });
        Assert.Equal("", await player.GetError("startgame", ("gametype", 31)));
        Assert.Equal("", await player.GetError("startrobot"));

        // A second connection to the server's own database file plays the part of another program
        // that locks it. Without pooling, disposing it really closes the file.
        using var other = new SqliteConnection($"Data Source={Path.Combine(testServer.Folder, "server.db")};Pooling=False");
        other.Open();
        SqliteTransaction? transaction = null;
        // The numbers are simulated seconds since play began, and each comes up once. The open
        // transaction holds the write lock from 30 to 90. The clock is an hour slow from 40, while
        // nothing can be written, and 40 days fast from 100, after the lock is gone.
        var (picture, _) = await PlayToTheEnd(testServer, player, second =>
        {
            if (second == 30) transaction = other.BeginTransaction();
            if (second == 40) testServer.ClockError = TimeSpan.FromHours(-1);
            if (second == 90) transaction!.Dispose();
            if (second == 100) testServer.ClockError = TimeSpan.FromDays(40);
        });
        // Exactly two log lines may mention saving, one when it fails and one when it works again,
        // so repeated failures must not fill the log. Split keeps the text before the first comma,
        // which cuts off any details.
        Assert.Equal(["Nothing can be saved now", "Everything is saved again."], testServer.Log.Where(line => line.Contains("saved")).Select(line => line.Split(',')[0]));
        // The streak and the daily scores checked below depend on the day, so the clock must be
        // right again before the player returns.
        testServer.ClockError = TimeSpan.Zero;

        // After a restart the scores have to come from the database, so they show what was really
        // saved.
        await testServer.Restart();
        await using var back = await TestClient.Connect(testServer.Server);
        Assert.Equal("", await back.LogIn("acc_guid_login", player.Ident, player.Secret));
        var points = (int)picture["result"]!["season_points"]!;
        var scores = back.MyData["scores"]!;
        // With 50 points from the match, for example, this expects a streak of 5, 750 season
        // points, 50 daily points and one daily game.
        Assert.Equal((5, 700 + points, points, 1), ((int)back.MyData["loginstreak"]!, (int)scores["season_points"]!, (int)scores["daily_season_points"]!, (int)scores["daily_season_games"]!));
    }

    [Fact]
    public async Task Matches_also_count_if_the_clock_is_before_the_first_season()
    {
        await using var testServer = await TestServer.Open();
        // ClockError is added to the test clock, so the difference between the wanted time and the
        // start makes the server begin at the wanted time.
        testServer.ClockError = new DateTimeOffset(2023, 5, 4, 0, 0, 0, TimeSpan.Zero) - TestServer.Start;
        await using var player = await TestClient.Guest(testServer.Server);
        testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "match", ["userid"] = player.UserId, ["gametype"] = 41, ["script"] = "DRAW" });
        var (picture, _) = await PlayToTheEnd(testServer, player);
        player.DropUnread();
        await player.GetError("setflag", ("flag", "parchment_map"), ("state", false));
        await player.ReceiveNext("mydata");
        // A new guest has no earlier points, so the season's total must equal the points of this
        // one match.
        Assert.Equal((int)picture["result"]!["season_points"]!, (int)player.MyData["scores"]!["season_points"]!);
    }

    [Theory]
    [InlineData(31, 1)]
    [InlineData(34, 0)] // a tournament, in which opponents are anonymous
    public async Task Soldiers_in_a_match_have_their_players_places_in_the_all_time_ranking(int gameType, int place)
    {
        await using var testServer = await TestServer.Open();
        await using var player = await TestClient.Guest(testServer.Server);
        // A score this high puts the player first in the ranking, so place 1 is expected where
        // places are shown and 0 where they are hidden.
        var best = new JsonObject { ["Season"] = new JsonObject { ["Best"] = 10_000_000 } };
        testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "player", ["userid"] = player.UserId, ["set"] = best });
        testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "match", ["userid"] = player.UserId, ["gametype"] = gameType });
        Assert.Equal(place, (int)FindOwnSeat((await player.ReceiveNext("game")).AsObject(), player)["alltime_global_pos"]!);
    }

    [Fact]
    public async Task Nobody_can_flood_a_match_with_messages()
    {
        await using var testServer = await TestServer.Open();
        await using var player = await TestClient.Guest(testServer.Server);
        testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "match", ["userid"] = player.UserId, ["gametype"] = 41 });
        // Of 100 messages sent at once, only 10 to 30 may come back. After ten simulated seconds,
        // ten more must all pass, so the limit has to recover with time.
        Assert.InRange(await Send(100), 10, 30);
        testServer.Time.Advance(TimeSpan.FromSeconds(10));
        Assert.Equal(10, await Send(10));

        // Counts the messages that the server sends back to their own sender. The friend_list
        // request is answered after them, so none is still on its way when they are counted.
        async Task<int> Send(int messages)
        {
            player.DropUnread();
            for (var number = 0; number < messages; number++) await player.Send("message", ("message", "Waving"), ("value", 0));
            await player.GetError("friend_list");
            return player.TakeUnread().Count(message => (string?)message["type"] == "message");
        }
    }

    [Fact]
    public async Task A_test_match_can_show_an_image_instead_of_a_map()
    {
        await using var testServer = await TestServer.Open();
        await using var player = await TestClient.Guest(testServer.Server);
        testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "match", ["userid"] = player.UserId, ["gametype"] = 33, ["mapid"] = "CZ", ["script"] = "WAR/PICTURE" });
        using var http = new HttpClient();
        var picture = await http.GetByteArrayAsync((string)(await player.ReceiveNext("game"))["mapurl"]!);
        // A PNG file starts with one byte that isn't text, followed by the letters PNG, so the
        // comparison skips the first byte.
        Assert.True(picture.AsSpan(1).StartsWith("PNG"u8));
    }

    [Fact]
    public async Task A_host_can_run_a_mass_duel_with_two_hundred_computer_players()
    {
        await using var testServer = await TestServer.Open();
        await using var host = await TestClient.Guest(testServer.Server);
        testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "match", ["userid"] = host.UserId, ["gametype"] = 45, ["host"] = true, ["robots"] = 200 });
        Assert.True((bool)(await host.ReceiveNext("mass"))["host"]!);
        await host.Send("action", ("action", "massgame_start"));
        // The 200 computer players are split evenly, which gives 100 in the first team.
        Assert.Equal(100, (int)(await host.ReceiveNext("mass"))["game"]!["p1"]!["users"]!);
        var phase = "";
        // The host moves the match on by hand, one step and one second per round. The limit of 100
        // rounds stops a match that is stuck, and the failure then names its last phase.
        for (var steps = 0; phase != "GQEVALUATE"; steps++)
        {
            Assert.True(steps < 100, phase);
            await host.Send("action", ("action", "massgame_step"));
            await AdvanceSecond(testServer, host);
            foreach (var message in host.TakeUnread().Where(message => (string?)message["type"] == "mass")) phase = (string)message["game"]!["phase"]!;
        }
    }

    /// <summary>
    /// While a player has a question to improve in the library, his client hides the button for reporting questions. So the server hides such tasks
    /// during a match.
    /// </summary>
    [Fact]
    public async Task A_question_reported_in_a_match_is_the_players_next_library_task()
    {
        await using var testServer = await TestServer.Open();
        await using var player = await TestClient.Registered(testServer, "Marianne");
        MakeReader(testServer, player);
        // The player has an open task before the match, so there is something to hide while it
        // runs. ReportQuestion checks that each mydata message it reads then says 0.
        testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "task", ["userid"] = player.UserId, ["kind"] = "marking" });
        Assert.Equal("", await player.GetError("library"));
        var question = await ReportQuestion(testServer, player);
        Assert.Equal(question, await NextToImprove(player));
    }

    /// <summary>Guests can't enter the library, but they can report questions during a match.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_question_reported_by_a_guest_is_reviewed_by_somebody_else(bool isByResidents)
    {
        await using var testServer = await TestServer.Open();
        await using var guest = await TestClient.Guest(testServer.Server);
        var question = await ReportQuestion(testServer, guest);
        // Send doesn't wait for an answer, but GetError does. So the server has handled the
        // guest's report before the reader arrives.
        Assert.Equal("", await guest.GetError("setflag", ("flag", "parchment_map"), ("state", true)));
        if (isByResidents) testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "company" });

        await using var reader = await TestClient.Registered(testServer, "Marianne");
        MakeReader(testServer, reader);
        // By default the reader must get the reported question. After the company order he must
        // get a different one, so NextToImprove still has to find a task.
        Assert.Equal(!isByResidents, question == await NextToImprove(reader));
    }

    static void MakeReader(TestServer testServer, TestClient player) => testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "player", ["userid"] = player.UserId, ["like"] = "reader" });

    /// <summary>Plays until a question with choices was answered, reports it, and returns its text.</summary>
    static async Task<string> ReportQuestion(TestServer testServer, TestClient player)
    {
        player.DropUnread();
        Assert.Equal("", await player.GetError("startgame", ("gametype", 33)));
        var picture = new JsonObject();
        // The phase is null until the first game message arrives, so the loop also covers the wait
        // for the start.
        while ((string?)picture["phase"] != "MCQEVALUATE")
        {
            foreach (var message in player.TakeUnread())
            {
                if ((string?)message["type"] == "mydata") Assert.Equal(0, (int)message["question_marking"]!);
                if ((string?)message["type"] != "game") continue;
                ApplyMessage(picture, message.AsObject());
                await Move(player, picture);
            }
            await AdvanceSecond(testServer, player);
        }
        player.DropUnread();
        await player.Send("action", ("action", "qmark"), ("message", "wrong"), ("value", 1));
        return (string)picture["question"]!["question"]!;
    }

    static async Task<string> NextToImprove(TestClient player)
    {
        int task;
        // Skips mydata messages with 0, such as those sent while the match hid the tasks, until
        // one names a question.
        do task = (int)(await player.ReceiveNext("mydata"))["question_marking"]!;
        while (task == 0);
        Assert.Equal("", await player.GetError("qmark_load", ("qid", task)));
        return (string)(await player.ReceiveNext("qmark"))["old"]!["question"]!;
    }

    [Theory]
    [InlineData(true, "Your last match was cut short", "half:1")]
    [InlineData(false, "Your last match ended without you. Your place: ", "")]
    public async Task A_player_who_missed_the_end_of_a_ranked_match_is_told_its_result_once(bool serverEnds, string news, string cardsBack)
    {
        await using var testServer = await TestServer.Open();
        await using var player = await TestClient.Guest(testServer.Server);
        testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "player", ["userid"] = player.UserId, ["set"] = new JsonObject { ["Boosters"] = new JsonObject { ["half"] = 1 } } });
        testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "match", ["userid"] = player.UserId, ["gametype"] = 41, ["script"] = "WAR" });
        // PlayToTheEnd returns as soon as this phase begins, before Move can answer, so the
        // question is still open when the booster is used.
        await PlayToTheEnd(testServer, player, end: "MCQANSWER");
        await player.Send("booster", ("booster", "half"), ("value", 0));
        Assert.Equal("", (string)(await player.ReceiveNext("booster"))["error"]!);
        // A restart cuts the match short, and the used card must come back. After a mere
        // disconnection the match runs on to its end without the player, and the card stays spent.
        if (serverEnds) await testServer.Restart();
        else
        {
            testServer.Server.ExecuteTestOrder(new JsonObject { ["do"] = "disconnect", ["userid"] = player.UserId });
            for (var played = TimeSpan.Zero; played < Longest; played += Step) testServer.Time.Advance(Step);
        }

        var rewards = new List<JsonNode>();
        // The first visit confirms each reward by its id. The second must not bring the message
        // again, which is why both visits fill one list.
        for (var visit = 0; visit < 2; visit++)
        {
            await using var back = await TestClient.Connect(testServer.Server);
            Assert.Equal("", await back.LogIn("acc_guid_login", player.Ident, player.Secret));
            for (var asked = 0; asked < 5; asked++)
            {
                await back.GetError("cancelwait"); // its reply arrives after all earlier messages
                foreach (var reward in back.TakeUnread().Where(message => (string?)message["type"] == "reward"))
                {
                    if ((string)reward["reward"]! == "MESSAGE") rewards.Add(reward);
                    // A JsonNode can have only one parent, so the id must be cloned before it can
                    // go into another message.
                    Assert.Equal("", await back.GetError("reward", ("id", reward["id"]!.DeepClone())));
                }
            }
        }
        var message = Assert.Single(rewards);
        Assert.StartsWith(news, (string)message["message"]!);
        Assert.Equal(cardsBack, (string)message["description"]!);
    }

    /// <summary>
    /// Each round handles the waiting game messages and then advances a second. It returns at the
    /// first message that brings the wanted phase, without reacting to it. States holds each change
    /// of state, so a state can occur again later.
    /// </summary>
    static async Task<(JsonObject Picture, List<string> States)> PlayToTheEnd(TestServer testServer, TestClient player, Action<int>? meanwhile = null, List<string>? questions = null, string end = "RESULTS")
    {
        var picture = new JsonObject();
        var states = new List<string>();
        for (var played = TimeSpan.Zero; (string?)picture["phase"] != end; played += Step)
        {
            Assert.True(played < Longest, picture.ToString());
            meanwhile?.Invoke((int)played.TotalSeconds);
            foreach (var message in player.TakeUnread().Where(message => (string?)message["type"] == "game"))
            {
                // Remembers the phase before the merge. A question is then noted only when an
                // answering phase begins, not again when a later message updates the same phase.
                var phase = (string?)picture["phase"];
                ApplyMessage(picture, message.AsObject());
                if ((string)picture["phase"]! is "MCQANSWER" or "GQANSWER" && phase != (string)picture["phase"]!) questions?.Add((string)picture["question"]!["question"]!);
                if (states.LastOrDefault() != (string)picture["state"]!) states.Add((string)picture["state"]!);
                if ((string?)picture["phase"] == end) return (picture, states);
                await Move(player, picture);
            }
            await AdvanceSecond(testServer, player);
        }
        return (picture, states);
    }

    /// <summary>Advances the server's clock by a second. Waits before and after until all messages of the server have arrived.</summary>
    static async Task AdvanceSecond(TestServer testServer, TestClient player)
    {
        // This reply shows that the server has handled the player's last move before time passes.
        // The second request does the same for what the clock's step set off, so the next
        // TakeUnread finds it.
        await player.GetError("setflag", ("flag", "parchment_map"), ("state", true));
        testServer.Time.Advance(Step);
        await player.GetError("setflag", ("flag", "parchment_map"), ("state", true));
    }

    /// <summary>
    /// Expects a picture with all seats up to the player's own, and throws if the player has none
    /// of the three.
    /// </summary>
    static JsonNode FindOwnSeat(JsonObject picture, TestClient player) =>
        Enumerable.Range(1, 3).Select(seat => picture["p" + seat]!).First(seat => (int)seat["userid"]! == player.UserId);

    /// <summary>
    /// Makes the simplest valid move, whether or not the answer is right. Available is a set of
    /// bits, and the lowest one is chosen, counted from 1: for 12, which is binary 1100, two zeros
    /// come first, so area 3 is selected. Phases that need nothing from the player send nothing.
    /// </summary>
    static Task Move(TestClient player, JsonObject picture)
    {
        var acts = (bool)FindOwnSeat(picture, player)["action"]!;
        return (string)picture["phase"]! switch
        {
            "INIT" => player.Send("action", ("action", "ready")),
            "TUTORIAL" => player.Send("action", ("action", "tutorial_step")),
            "SELECTION" when acts => player.Send("action", ("action", "select"), ("value", 1 + int.TrailingZeroCount((int)picture["available"]!))),
            "MCQANSWER" when acts => player.Send("action", ("action", "answer"), ("value", 2), ("keyboard", false)),
            "GQANSWER" when acts => player.Send("action", ("action", "guess"), ("value", 1900), ("keyboard", false)),
            _ => Task.CompletedTask,
        };
    }

    /// <summary>
    /// Game messages can hold just what changed, so objects are merged name by name: p1 with a=1
    /// and b=2, updated by p1 with b=3, keeps a=1. Other values, including null and whole arrays,
    /// replace the old ones. Values are cloned because they still belong to the message.
    /// </summary>
    static void ApplyMessage(JsonObject picture, JsonObject message)
    {
        foreach (var (name, value) in message)
        {
            if (value is JsonObject inner && picture[name] is JsonObject old) ApplyMessage(old, inner);
            else picture[name] = value?.DeepClone();
        }
    }
}
