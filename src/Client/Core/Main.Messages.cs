using System.Globalization;
using Vexillora.Client.Core.Replies;

namespace Vexillora.Client.Core;

/// <summary>Every message of the server finds its way here: into its slot, to its owner, and by a broadcast to the screens.</summary>
public sealed partial class Main
{
    static void TakeMessage(byte[] data)
    {
        if (JsonValue.TryParse(data, out var message) && routes.TryGetValue(message["type"].Text, out var route)) route(message);
    }

    public static bool FootballIsOver => ConnectionManager.connectionConfigJson["event_vip_skins"].Text != "SOCCERS";

    /// <summary>When the football event is over, its shirt goes back to the server.</summary>
    static void ReturnFootballShirt()
    {
        if (FootballIsOver && myData["vipskin"].Text.StartsWith("SOCC", StringComparison.Ordinal)) ConnV2.Send(new SelectVipSkinData());
    }

    static readonly Dictionary<string, Action<JsonValue>> routes = new()
    {
        ["command"] = ReplyRules.Apply,

        // The player
        ["mydata"] = m =>
        {
            myData = m;
            CheckMydata();
            ReturnFootballShirt();
            BroadcastToAll("OnMyDataChanged", m);
        },
        ["reward"] = m =>
        {
            rewardData = m;
            CheckReward();
            BroadcastToAll("OnRewardData", m);
        },
        ["quests"] = m =>
        {
            QuestsV2Manager.OnQuestsChanged(m);
            BroadcastToAll("OnQuestsChanged2");
        },
        ["optional_quests"] = m =>
        {
            QuestsV2Manager.OnOptionalQuestsLoaded(m);
            CoopUtil.ReEnableButtons();
        },
        ["legend_bonus_list"] = m => BroadcastToAll("OnLegendBonusListData", legendBonusList = m),
        ["local_notifications"] = m =>
        {
            LocalNotificationsManager.data = m;
            LocalNotificationsManager.instance.SetBackendNotifications();
        },
        ["rate"] = m =>
        {
            rateData = m;
            ChangeScene("RateScene");
        },

        // Seasons, tournaments, ranklists
        ["season_open"] = m =>
        {
            if (m["typeid"] != "SEASON_OPEN") return;
            seasonOpenData = m;
            ChangeScene("SeasonOpenScene");
        },
        ["season_close"] = m =>
        {
            if (m["typeid"] != "SEASON_CLOSE") return;
            seasonCloseData = m;
            ChangeScene("SeasonCloseScene");
        },
        ["tournaments"] = m => BroadcastToAll("OnTournamentsData", tournamentsData = m),
        ["tournament"] = TakeTournament,
        ["ranklist"] = m => BroadcastToAll("OnRanklistData", ranklistData = m),
        ["season_positions"] = TopListHelper.OnTopListData,

        // Clans
        ["clandata"] = m => BroadcastToAll("OnClanData", m),
        ["clanlist"] = m => BroadcastToAll("OnClanListData", clanlistData = m),
        ["clan_recommend"] = m => BroadcastToAll("OnClanRecommend", clanRecommendData = m),
        ["clan_member_recommender_list"] = m => BroadcastToAll("OnClanMemberRecommenderData", m),
        ["clan_merge_list"] = m => BroadcastToAll("OnClanMergeList", m),

        // Chat, friends, profiles
        ["chatroom"] = m => BroadcastToAll("OnChatDataChanged", chatData = m),
        ["chatmessage"] = m => BroadcastToAll("OnChatMsgDataChanged", chatMsgData = m),
        ["friend_messages"] = m => BroadcastToAll("OnFriendMsgDataChanged", friendMsgData = m),
        ["archive_messages"] = m => BroadcastToAll("OnArchiveMsgDataChanged", archiveMsgData = m),
        ["friend_list"] = m =>
        {
            messagesChanged = false;
            BroadcastToAll("OnFriendlistData", friendlistData = m);
        },
        ["notification"] = TakeNotification,
        ["profiles"] = m => BroadcastToAll("OnProfileDataLoaded", m),
        ["mygames"] = m => BroadcastToAll("OnGameLogLoaded", m),
        ["public_rooms"] = m => BroadcastToAll("OnPublicRoomsLoaded", m),
        ["pong"] = m =>
        {
            if (int.TryParse(m["uts"].Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var uts)) BroadcastToAll("PingPong", uts);
        },

        // The question library
        ["library"] = m => BroadcastToAll("OnLibraryLoaded", Library_helper.libraryStatData = m),
        ["qmark"] = m => BroadcastToAll("OnQMarkData", Library_helper.qMarkData = m),
        ["qvote"] = m => BroadcastToAll("OnQVoteData", Library_helper.qVoteData = m),
        ["qdupl"] = m => BroadcastToAll("OnQDuplingData", Library_helper.qDuplingData = m),
        ["qread"] = m => BroadcastToAll("OnQReadData", Library_helper.qReadData = m),
        ["qtest"] = m => BroadcastToAll("OnMiniquizLoaded", Library_helper.qTestData = m),
        ["qrate"] = m => BroadcastToAll("OnRateLoaded", Library_helper.qRateData = m),
        ["qpriv"] = m => BroadcastToAll("OnPrivQuestionsLoaded", Library_helper.qPrivData = m),
        ["qpriv_count"] = m => BroadcastToAll("OnPrivQuestionsCountLoaded", Library_helper.qPrivCountData = m),
        ["qlists"] = m => BroadcastToAll("OnQlistsDataLoaded", Library_helper.qListsData = m),
        ["season_qlist_question"] = m => BroadcastToAll("OnSeasonQListQuestion", m),

        // Matches and rooms
        ["game"] = TakeGame,
        ["mass"] = TakeMassGame,
        ["info"] = TakeInfo,
        ["booster"] = m =>
        {
            BroadcastToAll("OnBoosterDataChanged", boosterData = m);
            GameEngineV2Main.OnBoosterDataChanged(m);
        },
        ["message"] = m => BroadcastToAll("OnMessageDataChanged", messageData = m),
        ["islands"] = TakeIslands,
        ["islandsinfo"] = TakeIslandsInfo,
        ["islandsbooster"] = GameEngineIslandsMain.OnBoosterDataChanged,
        ["room"] = TakeRoom,
    };

    /// <summary>He has left his tournament, and the server hasn't confirmed it: news that were under way belong to the past.</summary>
    [Belongs(Of.Login)] public static bool isLeavingTournament;

    public static void LeaveTournament()
    {
        (tournamentData, isLeavingTournament) = (JsonValue.Missing, true);
        ChampTimerBadgeShow();
    }

    static void TakeTournament(JsonValue message)
    {
        if (isLeavingTournament) return;
        BroadcastToAll("OnTournamentData", tournamentData = message);
        if (tournamentData["state"] == "close")
        {
            tournamentData = JsonValue.Missing;
            if (!IsActive(MatchScene)) AlertDraw("", Lang.Get("champ_closed"), true, false, "TOURNAMENT_CLOSED");
        }
        ChampTimerBadgeShow();
    }

    static readonly Dictionary<string, string> notifications = new()
    {
        ["friend_list_changed"] = "OnFriendlistChanged",
        ["friend_messages_changed"] = "OnFriendMessagesChanged",
        ["friend_online_changed"] = "OnFriendOnlineChanged",
        ["friend_archives_changed"] = "OnFriendArchivesChanged",
    };

    static void TakeNotification(JsonValue message)
    {
        var word = message["notification"].Text;
        if (!notifications.TryGetValue(word, out var broadcast)) return;
        BroadcastToAll(broadcast, message);
        if (word == "friend_messages_changed" && message["message"].Any(line => line["userid"] != myData["userid"])) messagesChanged = true;
    }

    static bool IsActive(string scene) => World.Current.ActiveScene.Name == scene;
}
