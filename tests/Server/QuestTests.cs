using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Quests;
using Vexillora.Server.Rewards;
using Vexillora.Server.Season;

namespace Vexillora.Server.Tests;

/// <summary>Tests quests, quest groups, and what happens at the end of a week or a season. The server's clock starts in the last week of a season.</summary>
public class QuestTests
{
    static void ChangePlayer(TestServer server, TestClient player, JsonObject set) =>
        server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "player", ["userid"] = player.UserId, ["set"] = set });

    static void Turn(TestServer server, TestClient player, string period) =>
        server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "turn", ["userid"] = player.UserId, ["period"] = period });

    static void Quest(TestServer server, TestClient player, int quest, int value) =>
        server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "quest", ["userid"] = player.UserId, ["quest"] = quest, ["value"] = value });

    /// <summary>Creates a player in the league (levels 10 to 13), with this many season points.</summary>
    static async Task<TestClient> MakeLeaguePlayer(TestServer server, int points)
    {
        var player = await TestClient.Guest(server.Server);
        ChangePlayer(server, player, new JsonObject
        {
            ["Soldier"] = 13, ["Trials"] = new JsonArray(), ["Quests"] = new JsonObject { ["Row"] = 4 },
            ["Season"] = new JsonObject { ["Points"] = points, ["Best"] = points, ["Bonus"] = 0 },
        });
        return player;
    }

    /// <summary>Keeps the last message of each type that a player has received.</summary>
    sealed class MessageLog(TestClient player)
    {
        readonly Dictionary<string, JsonNode> last = [];

        /// <summary>Reads all messages that have arrived.</summary>
        public async Task<MessageLog> ReadAll()
        {
            await player.GetError("friend_list");
            foreach (var message in player.TakeUnread()) last[(string)message["type"]!] = message;
            return this;
        }

        public JsonNode MyData => last["mydata"];
        public JsonNode Offer => last["optional_quests"];
        public Dictionary<int, JsonNode> Quests => last["quests"]["items"]!.AsArray().ToDictionary(quest => (int)quest!["id"]!, quest => quest!);

        /// <summary>Collects all waiting rewards one after the other, and returns them.</summary>
        public async Task<List<JsonNode>> CollectRewards()
        {
            List<JsonNode> rewards = [];
            while ((await ReadAll()).last.Remove("reward", out var next))
            {
                rewards.Add(next);
                Assert.Equal("", await player.GetError("reward", ("id", (int)next["id"]!)));
            }
            return rewards;
        }
    }

    static string Kinds(IEnumerable<JsonNode> rewards) => string.Join(' ', rewards.Select(reward => (string)reward["reward"]!));


    [Fact]
    public async Task A_missed_league_goal_can_be_reached_only_in_the_next_season()
    {
        await using var server = await TestServer.Open();
        await using var player = await MakeLeaguePlayer(server, 70_000);
        var diary = new MessageLog(player);
        var first = await diary.CollectRewards();
        Assert.Equal("sapphire:5,seasonbonus:50", (string)first.Single(reward => (string)reward["info"]! == "sapphire")["description"]!);
        Assert.Equal(50, (int)diary.MyData["scores"]!["season_bonus"]!);

        for (var week = 0; week < 3; week++) Turn(server, player, "week");
        await diary.ReadAll();
        Assert.Equal((2, 3), ((int)diary.Quests[41]["state"]!, (int)diary.Quests[42]["state"]!));
        Quest(server, player, 42, 90_000); // reaches the goal for the season's second week, but too late
        await diary.ReadAll();
        Assert.Equal(3, (int)diary.Quests[42]["state"]!);
        Assert.DoesNotContain(await diary.CollectRewards(), reward => (string)reward["info"]! == "ruby");

        Turn(server, player, "season");
        await diary.ReadAll();
        Assert.Equal((54_000, 1), ((int)diary.MyData["scores"]!["season_points"]!, (int)diary.Quests[41]["state"]!));
    }

    [Fact]
    public async Task Full_screen_rewards_wait_for_the_next_login()
    {
        await using var server = await TestServer.Open();
        await using var player = await MakeLeaguePlayer(server, 140_000);
        var diary = new MessageLog(player);
        await diary.CollectRewards();
        Assert.Equal("", await player.GetError("legendbonus")); // collects one of two bonus cards; the other one stays unclaimed
        await diary.CollectRewards();
        server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "clock", ["ahead"] = 21 * 24 * 3600 });
        Assert.Empty(await diary.CollectRewards());

        await using var again = await TestClient.Connect(server.Server);
        Assert.Equal("", await again.LogIn("acc_guid_login", player.Ident, player.Secret));
        var late = new MessageLog(again);
        var rewards = await late.CollectRewards();
        Assert.Equal("SEASONCHANGE LEGENDBONUS_MISSED QUEST-GROUP-START-4", Kinds(rewards));
        Assert.Equal("emerald:10", (string)rewards[1]["description"]!);
        Assert.StartsWith("140000,", (string)rewards[0]["info"]!);
        Assert.Contains("ruby:", (string)rewards[0]["description"]!);
        Assert.Empty(await late.CollectRewards());
    }

    /// <summary>A computer player can finish the match of a player who has lost his connection, and who returns only after the end of the season.</summary>
    [Fact]
    public async Task Goals_that_are_reached_while_the_player_is_offline_are_rewarded_after_the_seasons_end()
    {
        await using var server = await TestServer.Open();
        await using var player = await MakeLeaguePlayer(server, 60_000);
        await new MessageLog(player).CollectRewards();
        server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "disconnect", ["userid"] = player.UserId });
        ChangePlayer(server, player, new JsonObject { ["Season"] = new JsonObject { ["Points"] = 70_000, ["Best"] = 70_000 }, ["RightAnswers"] = new JsonArray(30, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0) });
        server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "clock", ["ahead"] = 28 * 24 * 3600 });

        List<JsonNode> rewards = [];
        for (var login = 0; login < 2; login++) // the news about the new season comes first
        {
            await using var again = await TestClient.Connect(server.Server);
            Assert.Equal("", await again.LogIn("acc_guid_login", player.Ident, player.Secret));
            rewards.AddRange(await new MessageLog(again).CollectRewards());
        }
        Assert.Equal("sapphire:5,gold:3000,emerald:5", (string)rewards[^1]["description"]!); // for 69000 season points, and 30 right answers in a week
    }

    [Fact]
    public async Task Rewards_earned_together_are_sent_as_one()
    {
        await using var server = await TestServer.Open();
        await using var player = await MakeLeaguePlayer(server, 60_000);
        await new MessageLog(player).CollectRewards();
        await player.DisposeAsync();
        ChangePlayer(server, player, new JsonObject { ["Deeds"] = new JsonObject { ["star"] = 250, ["video"] = 10 } });

        await using var again = await TestClient.Connect(server.Server);
        Assert.Equal("", await again.LogIn("acc_guid_login", player.Ident, player.Secret));
        var deal = Assert.Single(await new MessageLog(again).CollectRewards());
        Assert.Equal("CARDREWARD", (string)deal["reward"]!);
        var parts = JsonNode.Parse((string)deal["data"]!)!["rewards"]!.AsArray().Select(part => $"{part!["reward"]} {part["info"]} {part["description"]}").ToList();
        Assert.Equal(["QUEST rewardedvideo10k gold:1000", "QUEST collect200stars gold:15000"], parts);
        Assert.Equal((string)deal["description"]!, string.Join(',', parts.Select(part => part.Split(' ')[2])));
    }

    /// <summary>Otherwise, the cards of the quests that it contains would lose their titles.</summary>
    [Fact]
    public void A_promotion_that_is_shown_again_after_a_login_isnt_combined_with_newer_rewards()
    {
        Reward Quest(int id) => new("QUEST", "gold:1000", Info: "play10") { Id = id };
        var player = new Players.Player { Rewards = [new Reward("LEVELUP", "half:1", Info: "2000,0") { Id = 1 }, Quest(2)], RewardCount = 2 };
        var promotion = CombinedReward.Combine(player, player.Rewards[0]);
        player.Rewards.Add(Quest(4));
        Assert.Equal("half:1,gold:1000", promotion.Goods);
        Assert.Same(promotion, CombinedReward.Combine(player, promotion));
    }

    [Fact]
    public async Task An_optional_quest_rewards_each_level_once_and_can_be_given_up()
    {
        await using var server = await TestServer.Open();
        await using var player = await MakeLeaguePlayer(server, 60_000);
        var diary = new MessageLog(player);
        await diary.CollectRewards();
        Assert.Equal("", await player.GetError("get_optional_quests"));
        var offer = (await diary.ReadAll()).Offer;
        var quest = offer["quests"]!.AsArray().First(quest => (int)quest!["group"]! == 3 && (int)quest["level"]! == 2)!;
        var ruby = offer["rewards"]!.AsArray().First(reward => (string)reward!["reward"]! == "ruby:2")!;
        Task<string> Choose(params JsonNode[] choices) => player.GetError("set_optional_quests", ("quests", new JsonArray([.. choices.Select(choice => choice.DeepClone())])));
        JsonObject Choice(int questId, int rewardId) => new() { ["questid"] = questId, ["rewardid"] = rewardId, ["group"] = 3 };

        var (id, pay) = ((int)quest["id"]!, (int)ruby["id"]!);
        Assert.Equal("list_count_mismatch", await Choose(Choice(id, pay), Choice(id, pay)));
        Assert.Equal("questid_doesnt_exists", await Choose(Choice(9999, pay)));
        Assert.Equal("rewardid_level_mismatch", await Choose(Choice(id, pay + 10)));
        Assert.Equal("", await Choose(Choice(id, pay)));
        Assert.Equal("not_available", await Choose(Choice(id, pay)));
        await diary.ReadAll();
        Assert.Equal(0, (long)diary.MyData["flags64"]! & 4);
        var first = (int)diary.Quests[id]["levels"]![0]!["target"]!;

        Quest(server, player, 5, first);
        Assert.Equal("ruby:1", (string)Assert.Single(await diary.CollectRewards())["description"]!);
        Assert.Equal("not_enough_gold", await player.GetError("reset_optional_quests"));
        ChangePlayer(server, player, new JsonObject { ["Boosters"] = new JsonObject { ["save1"] = 1 } });
        Assert.Equal("", await player.GetError("reset_optional_quests"));
        Assert.Equal("", await Choose(Choice(id, pay)));
        Quest(server, player, 5, 2 * first);
        Assert.Equal("ruby:2", (string)Assert.Single(await diary.CollectRewards())["description"]!); // the first level was already paid
        Assert.Equal((3, 0), ((int)diary.MyData["ruby"]!, (int)diary.MyData["boosters"]!["save1"]!));
    }

    /// <summary>
    /// "counts" lists the quests for which a won match counts, and how much. The player has played more than seven matches today, has won
    /// his last long match, and has lost his last alliance match.
    /// </summary>
    [Theory]
    [InlineData(31, "comp_defender:3 fairplayer:1 sportstars:1 short_peaceful:1 comp_winningstreak:1 daily_ruby:1 afterburner:1")]
    [InlineData(12, "coop_latewin:1 sportstars:1 friendlies_only:1 daily_ruby:1")]
    [InlineData(44, "sportstars:1 tourstars:2 daily_ruby:1")]
    public void A_match_advances_the_right_quests(int gameType, string counts)
    {
        PlayedMatch Played(int gameType, int score) => new(0, "", gameType, [new Standing(1, "", 1, 1, 0, 0), new Standing(7, "", 1, 1, 0, score)]);
        var player = new Players.Player
        {
            Id = 7,
            Today = new() { Kinds = new() { ["long"] = new() { Matches = 8, Stars = 9 } } },
            History = [Played(gameType, 2), Played(23, -1), Played(21, 2), Played(11, -1)],
        };
        var match = new MatchResult(gameType, 1, Place: 1, SeasonPoints: 500, DailyScore: 2, EarlyLeave: false, [], Gift: false) { AttacksRepelled = 3, Towers = 2, IsLastRound = true, Answers = [(9, true), (9, false), (1, true)] };
        var all = OptionalQuestKind.All.Where(family => !family.IsOfHoliday).Select(family => (family.Name, Count: family.Counts?.Invoke(player, match) ?? 0));
        Assert.Equal(counts, string.Join(' ', all.Where(one => one.Count > 0).Select(one => $"{one.Name}:{one.Count}")));
    }

    [Fact]
    public async Task Quests_of_events_and_of_the_library_are_offered_only_while_they_can_be_done()
    {
        await using var server = await TestServer.Open();
        await using var player = await TestClient.Registered(server, "Marianne");
        ChangePlayer(server, player, new JsonObject { ["Soldier"] = 13, ["Trials"] = new JsonArray(), ["Quests"] = new JsonObject { ["Row"] = 4 } });
        var diary = new MessageLog(player);
        void Celebrate(string feast) => server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "feast", ["name"] = feast });
        async Task<string[]> Offer()
        {
            Assert.Equal("", await player.GetError("get_optional_quests"));
            return [.. (await diary.ReadAll()).Offer["quests"]!.AsArray().Where(quest => (int)quest!["level"]! == 1).Select(quest => (string)quest!["name"]!)];
        }

        var usual = await Offer();
        ChangePlayer(server, player, new JsonObject { ["Season"] = new JsonObject { ["Best"] = 60_000 } });
        Celebrate("NEWYEAR");
        var now = await Offer();
        Assert.Equal((7, 7, "snowman_1"), (usual.Length, now.Length, now[0]));
        Assert.Equal(["snowman_1", "librarian_1"], now.Except(usual));

        var snow = Array.FindIndex(OptionalQuestKind.All, family => family.Name == "snowman");
        Assert.Equal("", await player.GetError("set_optional_quests", ("quests", new JsonArray(new JsonObject { ["questid"] = 201 + 10 * snow, ["rewardid"] = 10, ["group"] = 1 }))));
        Turn(server, player, "day");
        Assert.Contains((await diary.ReadAll()).Quests.Values, quest => (string)quest["name"]! == "snowman_1");
        Celebrate("");
        Turn(server, player, "day");
        Assert.DoesNotContain((await diary.ReadAll()).Quests.Keys, id => id is > 200 and < 1000);

        ChangePlayer(server, player, new JsonObject { ["Quests"] = new JsonObject { ["Own"] = new JsonObject { ["Family"] = "mcq_sender", ["Level"] = 1, ["Pay"] = "ruby" } } });
        await diary.CollectRewards();
        foreach (var (place, animal) in ((string[])["bat", "owl", "cat"]).Index())
            Assert.Equal("", await player.GetError("qsend_save", ("theme", place + 1), ("qtype", 1), ("question", $"Where does the {animal} of our castle sleep?"), ("a1", "In the tower"), ("a2", "In the hall"), ("a3", "In the well"), ("a4", "Nowhere")));
        Assert.Equal("ruby:1", (string)Assert.Single(await diary.CollectRewards())["description"]!);
    }

    [Fact]
    public async Task A_daily_rank_counts_for_quests_after_the_end_of_the_day()
    {
        await using var server = await TestServer.Open();
        await using var player = await MakeLeaguePlayer(server, 60_000);
        ChangePlayer(server, player, new JsonObject { ["Today"] = new JsonObject { ["Kinds"] = new JsonObject { ["short"] = new JsonObject { ["Matches"] = 7, ["Stars"] = 9, ["Points"] = 90_000 } } } });
        var diary = await new MessageLog(player).ReadAll();
        Assert.Equal(0, (int)diary.Quests[151]["value"]!);
        server.Server.ExecuteTestOrder(new JsonObject { ["do"] = "clock", ["ahead"] = 24 * 3600 });
        Assert.DoesNotContain((await diary.ReadAll()).Quests.Keys, id => id / 10 == 15); // nobody was better, which completes the whole series of quests
    }

    [Fact]
    public async Task Watched_videos_advance_their_quest_series()
    {
        await using var server = await TestServer.Open();
        await using var player = await MakeLeaguePlayer(server, 60_000);
        var diary = new MessageLog(player);
        await diary.CollectRewards();
        ChangePlayer(server, player, new JsonObject { ["Quests"] = new JsonObject { ["Own"] = new JsonObject { ["Family"] = "ad_fanatic", ["Level"] = 2, ["Pay"] = "ruby" } } });
        List<JsonNode> rewards = [];
        for (var day = 0; day < 2; day++)
        {
            ChangePlayer(server, player, new JsonObject { ["Today"] = new JsonObject { ["Kinds"] = new JsonObject { ["short"] = new JsonObject { ["Matches"] = 4 } } } });
            for (var video = 0; video < 5; video++)
            {
                server.Time.Advance(TimeSpan.FromSeconds(15));
                Assert.Equal("", await player.GetError("videoad"));
            }
            Assert.Equal("no_video", await player.GetError("videoad")); // a sixth video isn't available and doesn't count
            rewards.AddRange(await diary.CollectRewards());
            if (day > 0) break;
            Assert.Equal((10, 5), ((int)diary.Quests[121]["target"]!, (int)diary.Quests[121]["value"]!));
            Turn(server, player, "day");
        }
        Assert.Equal(["gold:1000", "ruby:1", "ruby:2"], rewards.Where(reward => (string)reward["reward"]! == "QUEST").Select(reward => (string)reward["description"]!).Order());
        Assert.Equal((20, 10), ((int)diary.Quests[122]["target"]!, (int)diary.Quests[122]["value"]!));
        Assert.DoesNotContain(121, diary.Quests.Keys);
    }

    [Fact]
    public async Task A_quest_group_that_the_player_has_outgrown_is_closed_and_the_next_one_begins()
    {
        await using var server = await TestServer.Open();
        await using var player = await TestClient.Guest(server.Server);
        var diary = new MessageLog(player);
        await diary.CollectRewards();
        ChangePlayer(server, player, new JsonObject { ["Soldier"] = 4, ["Matches"] = new JsonObject { ["ranked_duel_2star"] = 1 }, ["Quests"] = new JsonObject { ["Row"] = 1 } });
        var notices = (await diary.CollectRewards()).Where(reward => ((string)reward["reward"]!).StartsWith("QUEST-")).ToList();
        Assert.Equal("QUEST-GROUP-CLOSE-1 QUEST-GROUP-START-2", Kinds(notices));
        Assert.Equal("11,12,13,14,15,16,17", (string)notices[0]["info"]!);
        Assert.Equal(7, JsonNode.Parse((string)notices[0]["data"]!)!["items"]!.AsArray().Count);
    }
}
