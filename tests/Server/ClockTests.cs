using System.Globalization;
using System.Text.Json.Nodes;
using Microsoft.Extensions.Time.Testing;
using Vexillora.Server.Players;
using Calendar = Vexillora.Server.Players.Calendar;

namespace Vexillora.Server.Tests;

public sealed class ClockTests
{
    [Fact]
    public async Task Moving_the_servers_clock_begins_a_new_day_for_online_players()
    {
        await using var server = await TestServer.Open();
        await using var player = await TestClient.Guest(server.Server);
        var before = await Order(player, new JsonObject { ["do"] = "player", ["set"] = new JsonObject { ["Today"] = new JsonObject { ["Saves"] = 3 } } });
        Assert.Equal(3, (int)before["scores"]!["daily_season_saves"]!);
        Assert.Equal(324, (int)before["scores"]!["season_id"]!);

        var monday = await Order(player, new JsonObject { ["do"] = "clock", ["at"] = "2026-06-15T00:00:05Z" });
        Assert.Equal(0, (int)monday["scores"]!["daily_season_saves"]!);
        Assert.Equal(331, (int)monday["scores"]!["season_id"]!);

        server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "clock" });
        Assert.Equal(server.Time.GetUtcNow(), server.Server.Time.GetUtcNow());
        Assert.Throws<ArgumentException>(() => server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "clock", ["at"] = "tomorrow" }));

        async Task<JsonNode> Order(TestClient who, JsonObject order)
        {
            who.DropUnread();
            order["userid"] = who.UserId;
            server.Server.ExecuteTestOrder(order);
            return await who.ReceiveNext("mydata");
        }
    }

    [Theory]
    [InlineData("2026-06-01", "2026-06-01", "")]
    [InlineData("2026-06-01", "2026-06-02", "Day")]
    [InlineData("2026-06-07", "2026-06-08", "Week")]
    [InlineData("2026-06-08", "2026-06-15", "Season")]
    public void The_end_of_a_period_is_reported_before_its_data_are_reset(string last, string next, string over)
    {
        var time = new FakeTimeProvider(DateTimeOffset.Parse(last + "Z", CultureInfo.InvariantCulture));
        var calendar = new Calendar(time);
        var player = new Player();
        var endedPeriods = "";
        calendar.PeriodEnding += (one, period) => endedPeriods += period + (one.Today.Saves == 3 ? "" : ", forgotten");
        calendar.RollOver(player);
        player.Today.Saves = 3;
        player.Rewards = [new("QUEST", "sapphire:5,seasonbonus:50")];
        time.SetUtcNow(DateTimeOffset.Parse(next + "Z", CultureInfo.InvariantCulture));
        Assert.Equal(over != "", calendar.RollOver(player));
        Assert.Equal(over, endedPeriods);
        Assert.Equal(over == "Season" ? "sapphire:5" : "sapphire:5,seasonbonus:50", player.Rewards[0].Goods); // season points as a reward only count in their own season
    }

    [Fact]
    public void An_alarm_runs_once_when_its_date_is_reached_or_skipped()
    {
        var folder = Directory.CreateTempSubdirectory("vexillora-").FullName;
        var time = new FakeTimeProvider(TestServer.Start);
        using (var realm = new Realm(new GameServerOptions { DataFolder = folder, Time = time }))
        {
            var rings = 0;
            using var alarm = new Alarm(realm, () => rings++);
            alarm.Set(TestServer.Start.AddMinutes(5).ToUnixTimeSeconds());
            for (var minute = 0; minute < 4; minute++) time.Advance(TimeSpan.FromMinutes(1));
            Assert.Equal(0, rings);
            time.Advance(TimeSpan.FromMinutes(1));
            Assert.Equal(1, rings);
            alarm.Set(TestServer.Start.AddDays(40).ToUnixTimeSeconds());
            realm.Run(() => realm.Time.MoveTo(TestServer.Start.AddDays(41)));
            time.Advance(TimeSpan.FromMinutes(5));
            Assert.Equal(2, rings);
            alarm.Set(TestServer.Start.AddDays(42).ToUnixTimeSeconds());
            realm.Run(() => realm.Time.MoveTo(null));
            Assert.Equal(3, rings); // an alarm also rings when the clock is set back, because its date may have been calculated from the wrong time
        }
        Directory.Delete(folder, recursive: true);
    }
}
