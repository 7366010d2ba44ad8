namespace Vexillora.Tour;

/// <summary>Second player who takes part in the random test, if any: on the first player's server, or on one of his own.</summary>
enum Friend { None, SameServer, OtherComputer }

/// <summary>
/// Kind of player in the random test, such as a clan's leader. "SetupOrders" contains the server commands that turn a new player into one.
/// </summary>
sealed record Role(string Name, string[] SetupOrders)
{
    const string Rich = """{"do":"player","set":{"Trials":[],"Soldier":12,"Gold":900000,"Emerald":2500,"Sapphire":1200,"Ruby":600}}""";

    /// <summary>Server commands that are sent now and then while this kind of player plays.</summary>
    public string[] OccasionalOrders { get; private init; } = [];
    /// <summary>Screens that this kind of player opens more often than others.</summary>
    public string[] FavouriteScreens { get; private init; } = [];
    public Friend Friend { get; private init; }

    /// <summary>Whether this kind of player has an account with a password. Guests are sent to the account page by many buttons.</summary>
    public bool IsRegistered { get; private init; }

    static readonly string[] tables = ["FriendlyGameMainScene", "FriendlyGameCreateScene", "CommunityScene", "StartSelectGameScene"];

    static readonly Role clansman = new("", [Rich])
    {
        OccasionalOrders =
        [
            """{"do":"clan","name":"Night Herons","members":18,"requests":3,"invites":2}""",
            """{"do":"clan","name":"Night Herons","members":30,"offer":4}""",
            """{"do":"clan","name":"Night Herons","week":true}""",
            """{"do":"turn","period":"week"}""",
        ],
        FavouriteScreens = ["ClanV2MyClan_InfoPage", "ClanV2MyClan_ListOfClans", "ClanV2MyClan_ResultPage", "ClanV2MyClan_MemberRecommenderPage", "ClanV2Inventory"],
        IsRegistered = true,
    };

    /// <summary>All kinds of players. The random test's seed selects one.</summary>
    public static readonly Role[] All =
    [
        new("a newcomer", []),
        new("a soldier", ["""{"do":"player","set":{"Trials":[],"Soldier":11,"Gold":900000,"Emerald":38,"Sapphire":12,"Ruby":5}}"""]),
        new("a reader", ["""{"do":"player","like":"reader","set":{"Trials":[],"Soldier":12}}"""])
        {
            OccasionalOrders =
            [
                .. from kind in new[] { "marking", "voting", "dupling", "reading", "testing", "rating" }
                   from type in new[] { 1, 2 }
                   select $$"""{"do":"task","kind":"{{kind}}","qtype":{{type}}}""",
            ],
            FavouriteScreens = ["Library_stat", "Library_new_question", "Library_my_questions", "Library_question_mark_vote", "Library_question_rating", "Library_mini_quiz"],
            IsRegistered = true,
        },
        new("one of two friends", [Rich]) { FavouriteScreens = tables, Friend = Friend.SameServer, IsRegistered = true },
        new("a captain", ["""{"do":"player","set":{"Trials":[],"Soldier":22,"Gold":90000,"Emerald":2500,"Sapphire":1200,"Ruby":600,"Season":{"Points":212000,"Best":212000},"VipUntil":4102444800}}"""]),
        clansman with { Name = "a clan's leader", SetupOrders = [Rich, clansman.OccasionalOrders[0]] },
        new("a registered player", [Rich]) { FavouriteScreens = ["AccountManagement", "AccountManagement", "SettingsScene", "ProfileV2_my"], IsRegistered = true },
        new("a host", [Rich]) { FavouriteScreens = tables, Friend = Friend.OtherComputer },
        new("a castle builder", ["""{"do":"player","like":"castle builder"}"""]) { FavouriteScreens = ["BarrackV2_castle", "MarketScene"] },
        clansman with { Name = "a clan's officer", SetupOrders = [Rich, """{"do":"clan","clan":3,"rank":1}"""], OccasionalOrders = [.. clansman.OccasionalOrders, """{"do":"clan","clan":3,"rank":1}""", """{"do":"clan","clan":3,"rank":2}"""] },
        new("a legend", ["""{"do":"player","like":"legend"}"""]) { FavouriteScreens = ["SavePointsScene", "RanklistScene"] },
        new("an adventurer", [Rich])
        {
            OccasionalOrders =
            [
                """{"do":"islands"}""",
                """{"do":"islands","step":4}""",
                """{"do":"islands","seconds":20}""",
                """{"do":"tournament","next":true}""",
                """{"do":"reward","reward":"RATING"}""",
                """{"do":"quest","quest":1,"value":1000}""",
                """{"do":"quest","quest":5,"value":1000}""",
                .. from somebody in new[] { "first save", "third save", "no save left", "at the gate" } select $$"""{"do":"player","like":"{{somebody}}"}""",
            ],
            FavouriteScreens = ["SeasonQListBoardgameScene", "ChampionshipScene"],
        },
        new("a guest of feasts", [Rich, """{"do":"feast"}"""])
        {
            // Four seconds before midnight, when a seasonal sale begins or ends.
            OccasionalOrders =
            [
                .. from day in new[] { "01-06", "02-09", "02-16", "04-10", "04-14", "05-31", "06-07", "11-27", "12-26" } select $$"""{"do":"clock","at":"2031-{{day}}T23:59:56Z"}""",
                """{"do":"player","set":{"Streak":{"Days":9,"Offer":12}}}""",
            ],
            FavouriteScreens = ["HomeScene", "MarketScene", "SavePointsScene"],
        },
    ];

    public static readonly Role HisFriend = new("his friend", [Rich]) { FavouriteScreens = tables };

    /// <summary>Server commands that are sent now and then while any kind of player plays.</summary>
    public static readonly string[] CommonOrders =
    [
        """{"do":"disconnect"}""",
        """{"do":"disconnect"}""",
        """{"do":"slow","seconds":1}""",
        """{"do":"slow","seconds":2}""",
        """{"do":"slow","seconds":4}""",
        """{"do":"clock","ahead":43200}""",
        """{"do":"turn"}""",
        """{"do":"turn","period":"week"}""",
        """{"do":"turn","period":"season"}""",
        """{"do":"feast","name":"EASTER"}""",
        """{"do":"company"}""",
        """{"do":"friends","friends":12,"invites":3,"pending":2,"codes":1,"foes":2}""",
        """{"do":"clan","name":"Night Herons","members":12,"requests":2,"invites":1,"offer":4}""",
        """{"do":"clan","week":true}""",
        """{"do":"rooms","count":12}""",
        """{"do":"reward","reward":"LEVELUP","info":"54000,0","description":"gold:5000,save2:1"}""",
        """{"do":"reward","reward":"MESSAGE","message":"Hello"}""",
        """{"do":"offer","record":{"description":"half:3","cards":"half:3","price":5000,"listprice":8000}}""",
        """{"do":"offer","record":{"type":"barter","info":"half:3","description":"wings:3"}}""",
        """{"do":"tournament","gametype":34,"rounds":2,"script":"WAR"}""",
        """{"do":"islands"}""",
        """{"do":"match","gametype":31,"seat":1,"script":"WAR/RUIN/FORTRESS/EASY"}""",
        """{"do":"match","gametype":34,"script":"WAR"}""",
        """{"do":"match","gametype":41}""",
        """{"do":"match","gametype":45,"robots":20,"host":true}""",
        """{"do":"match","gametype":45,"robots":20}""",
        """{"do":"resident","userid":186,"command":"friend_invite","ask":{"friendid":$me}}""",
        """{"do":"resident","userid":203,"command":"friend_message","ask":{"friendid":$me,"message":"Good night!"}}""",
        """{"do":"resident","userid":118,"command":"room_create","ask":{"gametype":42,"mapid":"","themes":1023}}""",
        """{"do":"resident","userid":118,"command":"room_invite","ask":{"userid":$me}}""",
        """{"do":"player","like":"banned"}""",
        """{"do":"player","set":{"Gold":0}}""",
        """{"do":"player","set":{"Gold":500000}}""",
    ];
}
