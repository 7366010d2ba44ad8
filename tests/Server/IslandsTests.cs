using System.Text.Json.Nodes;

namespace Vexillora.Server.Tests;

/// <summary>Tests the islands run, a quiz for one player against time.</summary>
public class IslandsTests
{
    const int Steps = 10;

    static async Task<(TestServer House, TestClient Runner)> Run(params (string Name, JsonNode Value)[] more)
    {
        var server = await TestServer.Open();
        var runner = await TestClient.Guest(server.Server);
        runner.DropUnread();
        var order = new JsonObject { ["do"] = "islands", ["userid"] = runner.UserId };
        foreach (var (name, value) in more) order[name] = value;
        server.Server.ExecuteTestOrder(order);
        Assert.Equal("START", (string?)(await runner.ReceiveNext("islands"))["state"]);
        await Act(runner, "ready");
        return (server, runner);
    }

    static Task Act(TestClient runner, string action, int value = 0) => runner.Send("action", ("action", action), ("value", value));

    /// <summary>Answers questions until an answer is wrong, and returns the server's message about it.</summary>
    static async Task<JsonNode> AnswerWrongly(TestClient runner, JsonNode question)
    {
        while (true)
        {
            await Act(runner, "answer", 1);
            var next = await runner.ReceiveNext("islands");
            if ((string)next["state"]! == "BROKEN") return next;
            question = next;
        }
    }

    [Fact]
    public async Task A_mistake_costs_time_and_the_run_continues_with_the_next_step()
    {
        var (server, runner) = await Run();
        await using var _ = server;
        await using var __ = runner;
        var question = await runner.ReceiveNext("islands");
        Assert.Equal(("ANSWER", 1, 15000, 0, 0), ((string)question["state"]!, (int)question["step"]!, (int)question["duration"]!, (int)question["question"]!["good"]!, (int)question["boosters"]!["half"]!));

        // Letting the time run out is a mistake, too.
        server.Time.Advance(TimeSpan.FromSeconds(15));
        var broken = await runner.ReceiveNext("islands");
        Assert.Equal(("BROKEN", 0, 75000), ((string)broken["state"]!, (int)broken["question"]!["answer"]!, (int)broken["gametime"]!));
        Assert.InRange((int)broken["question"]!["good"]!, 1, 4);
        await Act(runner, "save");
        await Act(runner, "save");
        var next = await runner.ReceiveNext("islands");
        Assert.Equal(("ANSWER", 2, 37500), ((string)next["state"]!, (int)next["step"]!, (int)next["gametime"]!));

        await AnswerWrongly(runner, next);
        await Act(runner, "drop");
        Assert.Equal("END", (string?)(await runner.ReceiveNext("islands"))["state"]);
        await Act(runner, "close");
        Assert.Equal("gameclosed", (string?)(await runner.ReceiveNext("islandsinfo"))["info"]);
        Assert.Equal("", await runner.GetError("friend_list"));
    }

    [Fact]
    public async Task The_last_step_completes_the_stage_and_the_next_one_has_shorter_times()
    {
        var (server, runner) = await Run(("step", Steps), ("stage", 2));
        await using var _ = server;
        await using var __ = runner;
        Assert.Equal(14000, (int)(await runner.ReceiveNext("islands"))["duration"]!);
        await runner.Send("booster", ("booster", "half"), ("value", 0));
        var help = await runner.ReceiveNext("islandsbooster");
        Assert.Equal(2, help["wrongs"]!.AsArray().Count);
        await runner.Send("booster", ("booster", "half"), ("value", 0));
        Assert.Equal("not_available", (string?)(await runner.ReceiveNext("islandsbooster"))["error"]);

        server.Time.Advance(TimeSpan.FromSeconds(14));
        await runner.ReceiveNext("islands");
        await Act(runner, "save");
        Assert.Equal("", await runner.GetError("friend_list"));
        Assert.DoesNotContain(runner.TakeUnread(), message => (string?)message["type"] == "islands");
        server.Time.Advance(TimeSpan.FromSeconds(1));
        var harbour = await runner.ReceiveNext("islands");
        Assert.Equal(("STAGE", "2", 20000), ((string)harbour["state"]!, (string)harbour["stage"]!, (int)harbour["timeadded"]!));
        await Act(runner, "continue");
        var on = await runner.ReceiveNext("islands");
        Assert.Equal(("ANSWER", "3", 1, 13000, 0), ((string)on["state"]!, (string)on["stage"]!, (int)on["step"]!, (int)on["duration"]!, (int)on["boosters"]!["half"]!));
    }

    [Fact]
    public async Task The_run_ends_without_time_and_continues_after_a_reconnect()
    {
        var (server, runner) = await Run(("seconds", 20));
        await using var _ = server;
        await using var __ = runner;
        var question = await runner.ReceiveNext("islands");
        await using var back = await TestClient.Connect(server.Server);
        var login = await back.Request("acc_guid_login", ("ident", runner.Ident), ("secret", runner.Secret), ("langid", 1));
        Assert.Equal((int)question["gameid"]!, (int)login["gameid"]!);
        var again = await back.ReceiveNext("islands");
        Assert.Equal(((string)question["question"]!["question"]!, 20000), ((string)again["question"]!["question"]!, (int)again["gametime"]!));

        server.Time.Advance(TimeSpan.FromSeconds(15));
        await back.ReceiveNext("islands");
        await Act(back, "save");
        Assert.Equal(2500, (int)(await back.ReceiveNext("islands"))["duration"]!);
        server.Time.Advance(TimeSpan.FromSeconds(3));
        Assert.Equal("END", (string?)(await back.ReceiveNext("islands"))["state"]);
        Assert.Equal("not_available", await back.GetError("islands_start"));
    }
}
