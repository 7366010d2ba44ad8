using System.Diagnostics;
using System.Text;
using System.Text.Json;

namespace Vexillora.Engine.Tests;

public class JsonTests
{
    const string Player = """
        { "name": "Őrs \u00e1 \"\\\/\n", "error": "", "gold": 0, "flags": 9007199254740993, "clan": null,
          "vip": true, "ratio": 1.50, "quests": [ {"id": 7}, {"id": 8} ], "market": {"offer": {"id": 3}} }
        """;

    [Fact]
    public void Missing_members_read_as_empty_values_at_any_depth()
    {
        var player = JsonValue.Parse(Player);

        var missing = player["no"]["such"][5]["member"];
        Assert.False(missing.Exists);
        Assert.Equal((0, 0L, 0.0, false, "", 0), (missing.Int, missing.Long, missing.Double, missing.Bool, missing.Text, missing.Count));
        Assert.Empty(missing);
        Assert.False(player["gold"]["x"].Exists);
        Assert.False(player["quests"][-1].Exists);
        Assert.Equal(3, player["market"]["offer"]["id"].Int);
        Assert.Equal([7, 8], player["quests"].Select(quest => quest["id"].Int));
    }

    [Fact]
    public void Missing_null_zero_and_empty_values_are_different()
    {
        var player = JsonValue.Parse(Player);

        Assert.True(player["error"] == "" && player["error"] != null);
        Assert.True(player["nothing"] != "" && player["nothing"] == null && player["nothing"] != 0);
        Assert.True(player["clan"] != "" && player["clan"] == null && player["clan"].Exists && player.Has("clan"));
        Assert.True(player["gold"] == 0 && player["gold"] != "" && player["gold"] != "0" && player["gold"] != null && player["gold"] != false);
        Assert.True(player["ratio"] == 1.5 && player["vip"] == true && player["vip"] != "true");
        Assert.True(player["market"] == player["market"] && player["market"] != player["quests"]);
    }

    [Theory]
    [InlineData("9223372036854775807", long.MaxValue, int.MaxValue)]
    [InlineData("-9223372036854775808", long.MinValue, int.MinValue)]
    [InlineData("9007199254740993", 9007199254740993, int.MaxValue)]
    [InlineData("\"0042\"", 42, 42)]
    [InlineData("12.9", 12, 12)]
    [InlineData("2e3", 2000, 2000)]
    [InlineData("1e999", 0, 0)]
    [InlineData("\"NaN\"", 0, 0)]
    [InlineData("{}", 0, 0)]
    public void Whole_numbers_are_exact(string json, long whole, int small)
    {
        var value = JsonValue.Parse(json);
        Assert.Equal((whole, small), (value.Long, value.Int));
    }

    [Fact]
    public void Members_keep_their_order_and_texts_their_characters()
    {
        var player = JsonValue.Parse(Player);
        player["gold"] = 5;
        player.Remove("vip");
        player["msgnum"] = 1;
        player["quests"].Add("\u0001\b\f\r\tЖ");
        player["clan"] = player["not there"];

        Assert.Equal(
            """{"name":"Őrs á \"\\/\n","error":"","gold":5,"flags":9007199254740993,"ratio":1.50,"quests":[{"id":7},{"id":8},"\u0001\b\f\r\tЖ"],"market":{"offer":{"id":3}},"msgnum":1}""",
            player.ToString());
        Assert.Equal(player.ToString(), JsonValue.Parse(player.ToString(indented: true)).ToString());
    }

    [Fact]
    public void Invalid_JSON_is_rejected()
    {
        string[] broken = ["", " ", "{", "{\"a\":}", "nul", "[1,]", "{} {}", "\"\n\"", "\0\0\0", new string('[', 1_000_000), new string('[', 300) + new string(']', 300)];
        foreach (var text in broken)
        {
            Assert.False(JsonValue.TryParse(text, out var value));
            Assert.False(value.Exists);
            Assert.ThrowsAny<JsonException>(() => JsonValue.Parse(text));
        }

        // Half an emoji, escaped or as single bytes, damages only that character.
        Assert.Equal("a\ud83d!", JsonValue.Parse("""["a\ud83d!"]""")[0].Text);
        Assert.Equal("a\ufffd!", JsonValue.Parse([.. "[\"a"u8, 0xF0, .. "!\"]"u8])[0].Text);

        var twice = JsonValue.Parse("""{"a":1,"b":2,"a":3}""");
        Assert.Equal("""{"a":3,"b":2}""", twice.ToString());
    }

    [Fact]
    public void Reading_a_large_message_takes_little_more_time_than_parsing_it()
    {
        var text = new StringBuilder("{\"type\":\"ranklist\",\"list\":[");
        for (var i = 0; text.Length < 200_000; i++)
            text.Append($$"""{{(i == 0 ? "" : ",")}}{"userid":{{1000 + i}},"name":"Player {{i}} é","points":{{i * 37}},"clan":null,"vip":{{(i % 2 == 0 ? "true" : "false")}}}""");
        var message = Encoding.UTF8.GetBytes(text.Append("]}").ToString());

        var ratio = double.MaxValue;
        for (var attempt = 0; ratio >= 5 && attempt < 20; attempt++) // on a busy computer, other programs can slow down either measurement
        {
            var bare = Fastest(() => JsonDocument.Parse(message).Dispose());
            var ours = Fastest(() =>
            {
                var sum = 0;
                foreach (var player in JsonValue.Parse(message)["list"]) sum += player["points"].Int;
                Assert.NotEqual(0, sum);
            });
            ratio = Math.Min(ratio, ours / bare);
        }
        Assert.True(ratio < 5, $"{ratio:0.0} times the time of the bare parser");
    }

    static double Fastest(Action act)
    {
        var best = double.MaxValue;
        for (var i = 0; i < 300; i++)
        {
            var start = Stopwatch.GetTimestamp();
            act();
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMicroseconds);
        }
        return best;
    }
}

public class JsonRecordTests
{
    public class Seat
    {
        public string name = "nobody";
        public int points;
        public long vip;
    }

    public class Match
    {
        public string type = "";
        public int code = 975;
        public bool hosted = true;
        public float duration;
        public Seat p1 = null!;
        public Seat p2 = null!;
        public int[] wrongs = null!;
        public List<Seat> top = null!;
        public string? hint;
    }

    [Fact]
    public void Filling_a_record_keeps_its_objects_and_missing_members()
    {
        var match = JsonRecord.Read<Match>(JsonValue.Parse(
            """{"type":"game","duration":1500.5,"p1":{"name":"Ada","points":3},"wrongs":[2,4],"top":[{"name":"Eve"}],"unknown":1}"""));
        var seat = match.p1;
        Assert.Equal(("game", 975, true, 1500.5f, "Ada", 3), (match.type, match.code, match.hosted, match.duration, seat.name, seat.points));
        Assert.Equal("nobody", match.p2.name);
        Assert.Equal("Eve", match.top.Single().name);

        JsonRecord.Fill(match, JsonValue.Parse("""{"hosted":false,"p1":{"points":4},"p2":null,"wrongs":[1],"code":{"odd":1}}"""));
        Assert.Same(seat, match.p1);
        Assert.Equal(("game", 975, false, "Ada", 4, "nobody"), (match.type, match.code, match.hosted, seat.name, seat.points, match.p2.name));
        Assert.Equal([1], match.wrongs);
    }

    [Fact]
    public void Records_are_written_in_the_order_of_their_fields() =>
        Assert.Equal(
            """{"type":"","code":975,"hosted":true,"duration":0.1,"p1":{"name":"Łó","points":0,"vip":1020304050607},"p2":null,"wrongs":[],"top":[],"hint":""}""",
            JsonRecord.Write(new Match { duration = 0.1f, p1 = new Seat { name = "Łó", vip = 1020304050607 } }).ToString());
}
