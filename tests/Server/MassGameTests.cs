/*
 * Sends massgame_create requests to a test server and checks the error names and mass messages
 * that come back, where an empty error name means success. Create supplies the settings that the
 * tests share, and its callers add the options they want to try. The second test also moves the
 * server's clock, to collect the questions as they are asked.
 */
using System.Text.Json.Nodes;

namespace Vexillora.Server.Tests;

/// <summary>Tests who can create a mass duel (a match between two large teams), and what others see of it.</summary>
public class MassGameTests
{
    /// <summary>
    /// The second team's skin and colours are malformed. The first test expects them to come back
    /// as empty strings, without an error.
    /// </summary>
    static Task<string> Create(TestClient client, params (string, JsonNode?)[] more) => client.GetError("massgame_create",
        [("p1name", "Red Army"), ("p2name", "Blue Army"), ("p1skin", "DUNG0300"), ("p2skin", "<b>"), ("p1cols", "96281FFF,96281FFF,96281FFF"), ("p2cols", "red"), ("state", "START"), ("mapid", "HU"), ("robots", 4), .. more]);

    [Fact]
    public async Task Registered_players_can_create_mass_duels_but_only_streamers_can_host_them()
    {
        await using var server = await TestServer.Open();
        await using var guest = await TestClient.Guest(server.Server);
        await using var wolf = await TestClient.Registered(server, "Rowena");
        Assert.Equal("email_reg_required", await Create(guest));
        // Each option is sent alone, so each must be refused by itself.
        foreach (var only in (string[])["host", "soloid", "public_questions"])
            Assert.Equal("streamer_required", await Create(wolf, (only, only == "host" ? true : 1)));
        Assert.Equal("invalid_private_questions", await Create(wolf, ("private_questions", true)));

        // Drops what arrived earlier, so the mass message read below belongs to the game created
        // here.
        wolf.DropUnread();
        Assert.Equal("", await Create(wolf));
        var game = (await wolf.ReceiveNext("mass"))["game"]!;
        Assert.Equal(("Red Army", "DUNG0300", "96281FFF,96281FFF,96281FFF"), Side(game["p1"]!));
        Assert.Equal(("Blue Army", "", ""), Side(game["p2"]!));
        // The creator is still in the game made above, so a second one is refused.
        Assert.Equal("already_in_game", await Create(wolf));

        Assert.Equal("no_such_game", await guest.GetError("massgame_join", ("code", "1")));
        Assert.Equal("", await guest.GetError("massgame_join", ("code", game["code"]!.ToString())));
        Assert.Equal("HU", (string?)(await guest.ReceiveNext("mass"))["game"]!["mapid"]);
    }

    [Fact]
    public async Task A_mass_duel_on_the_creators_own_questions_asks_no_others()
    {
        await using var server = await TestServer.Open();
        await using var creator = await TestClient.Registered(server, "Rowena");
        server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "player", ["userid"] = creator.UserId, ["like"] = "reader" }); // who can write questions
        // Twenty questions with a number as the answer alternate with twenty that offer four
        // choices, so the creator's own set covers both types.
        for (var number = 0; number < 40; number++)
        {
            (string, JsonNode?)[] answers = number % 2 == 0 ? [("qtype", 2), ("good", 4)] : [("qtype", 1), ("a1", "Tom"), ("a2", "Tim"), ("a3", "Ted"), ("a4", "Tam")];
            Assert.Equal("", await creator.GetError("qpriv_save", [("qid", 0), ("theme", 21), ("active", true), ("question", $"Cat number {number}: how is it?"), .. answers]));
        }
        Assert.Equal("", await Create(creator, ("private_questions", true), ("themes", 1023)));
        foreach (var (action, team) in new[] { ("massgame_join", 1), ("massgame_start", 0) }) await creator.Send("action", ("action", action), ("value", team));

        const int Enough = 6; // a match has at least as many questions, even if a castle falls in the first attack
        var asked = new HashSet<string>();
        for (var seconds = 0; seconds < 600 && asked.Count < Enough; seconds += 2)
        {
            server.Time.Advance(TimeSpan.FromSeconds(2));
            // The reply comes after the messages caused by the clock's step, so TakeUnread finds
            // them.
            Assert.Equal("", await creator.GetError("friend_list"));
            // Messages without a question become empty strings and are left out. The set counts a
            // question that several messages repeat only once.
            asked.UnionWith(creator.TakeUnread().Select(message => (string?)message["game"]?["question"]?["question"] ?? "").Where(question => question != ""));
        }
        // A smaller count means that the 600 simulated seconds ran out first.
        Assert.Equal(Enough, asked.Count);
        Assert.All(asked, question => Assert.StartsWith("Cat number", question));
    }

    static (string, string, string) Side(JsonNode team) => ((string)team["name"]!, (string)team["vipskin"]!, (string)team["colors"]!);
}
