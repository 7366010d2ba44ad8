using System.Text;

namespace Vexillora.Core.Tests;

public class DamageTests : ClientTest
{
    static readonly string[] sound =
    [
        """{"type":"mydata","userid":7,"name":"Rowena","sex":2,"flags64":8,"scores":{"season_id":173,"daily_season_offer":0},"market":{"adsystem_enabled":true},"pending":{"reason":"UPGRADE","email":""}}""",
        """{"type":"command","command":"clan_create","error":"","clanid":12}""",
        """{"type":"game","gametype":31,"state":"WAR","phase":"MCQANSWER","round":3,"turn":2,"duration":20000}""",
        """{"type":"mass","index":1,"game":{"gametype":45,"state":"WAR","duration":3000}}""",
        """{"type":"info","info":"gamewait","error":"host_cant_leave"}""",
        """{"type":"notification","notification":"friend_messages_changed","message":[{"userid":7},{"userid":8}]}""",
        """{"type":"local_notifications","data":[{"name":"a","title":"b","body":"c","uts":1900000000}]}""",
        """{"type":"room","gametype":32,"error":""}""",
        """{"type":"tournament","state":"open"}""",
        """{"type":"pong","uts":"1766664000"}""",
        """{"type":"season_close","typeid":"SEASON_CLOSE","points":12,"reward":"gold:1,ruby:x"}""",
        """{"type":"reward","reward":"SEASON","info":""}""",
    ];

    static readonly string[] nonsense = ["null", "true", "-1", "1e400", "99999999999999999999999", "\"\"", "\"\\ud800\"", "[]", "{}", "[[[[]]]]", "\"" + "x\"", ""];

    /// <summary>Returns a damaged copy of a message: cut off, with wrong or missing characters, with a wrong value, or deeply nested.</summary>
    static string Damage(string message, Random random)
    {
        var text = new StringBuilder(message);
        switch (random.Next(5))
        {
            case 0: return message[..random.Next(message.Length)];
            case 1:
                for (var i = 0; i < 3; i++) text[random.Next(text.Length)] = (char)random.Next(1, 300);
                return text.ToString();
            case 2: return new string('[', random.Next(1000)) + message;
            case 3: return text.Remove(random.Next(text.Length / 2), random.Next(text.Length / 2)).ToString();
            default:
                var members = JsonValue.Parse(message).Members.Where(m => m.Key is not ("type" or "command")).ToList();
                var (_, value) = members[random.Next(members.Count)];
                return message.Replace(":" + value, ":" + nonsense[random.Next(nonsense.Length)]);
        }
    }

    [Fact]
    public void Damaged_messages_cause_no_exception()
    {
        var faults = new List<string>();
        void Note(string where, Exception e) => faults.Add($"{where}: {e}");
        World.Fault += Note;
        var random = new Random(1);
        for (var i = 0; i < 10_000; i++)
        {
            var message = Damage(sound[i % sound.Length], random);
            Log.Tracing = true;
            Trace.Clear();
            Main.instance.CancelCalls(); // stops the timer that reconnects when a match sends no more messages
            ReceiveMessage(message);
            World.Step(1 / 30.0);
            Assert.Single(Trace, line => line.StartsWith("CONN_ON_DATA/"));
            Assert.False(Trace.Exists(line => line.StartsWith("ERROR")), string.Join("\n", Trace));
        }
        World.Fault -= Note;
        Assert.Empty(faults);

        World.Load("Stage");
        Wait(2);
        ReceiveMessage("""{"type":"season_open","typeid":"SEASON_OPEN"}""");
        Wait(.5);
        Assert.Equal("SeasonOpenScene", Screen);
    }

    [Fact]
    public void A_thousand_messages_are_handled_in_one_frame()
    {
        for (var i = 0; i < 1000; i++) ReceiveMessage(sound[0]);
        World.Step(1 / 30.0);
        Assert.Empty(Main.taskList);
    }
}
