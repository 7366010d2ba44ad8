using System.Text.Json;
using Vexillora.Server.Accounts;
using Vexillora.Server.Chat;
using Vexillora.Server.Direction;
using Vexillora.Server.Economy;
using Vexillora.Server.Friends;
using Vexillora.Server.Library;
using Vexillora.Server.Lobby;
using Vexillora.Server.Players;
using Vexillora.Server.Quests;
using Vexillora.Server.Ranklists;
using Vexillora.Server.Rewards;
using Vexillora.Server.Season;

namespace Vexillora.Server;

/// <summary>Everything that a client can send, and who may send it. What it does stands in its feature's folder.</summary>
sealed class Commands : IDisposable
{
    private enum Who { LoggedOut, Player, Developer }

    private readonly Realm realm;
    private readonly MatchHall hall;
    private readonly WaitingLine waiting;
    private readonly Director director;
    private readonly ClientLogs logs = new();
    private readonly Dictionary<string, (Who Who, Func<Call, string> Do)> all = [];

    public Commands(Realm realm)
    {
        this.realm = realm;
        var rewards = new RewardDesk(realm);
        hall = new MatchHall(realm, rewards);
        waiting = new WaitingLine(realm, hall);
        director = new Director(realm, hall, rewards, logs);
        var numbers = new MessageNumbers(realm.Calendar.Now);

        var logins = new Logins(realm, hall);
        Add(Who.LoggedOut, "acc_guid_create", logins.CreateGuest);
        Add(Who.LoggedOut, "acc_guid_login", logins.ByGuest);
        Add(Who.LoggedOut, "acc_email_login", logins.ByEmail);
        Add(Who.LoggedOut, "acc_login_request", logins.RequestCode);
        Add(Who.LoggedOut, "acc_login_verify", logins.ByCode);
        Add(Who.LoggedOut, "acc_change_revoke", logins.ByRevokeCode);
        Add(Who.LoggedOut, "acc_query_email", logins.QueryEmail);

        var account = new AccountChanges(realm, logins);
        Add("acc_upgrade_request", account.RequestUpgrade);
        Add("acc_upgrade_verify", account.VerifyUpgrade);
        Add("acc_pass_create", account.CreatePassword);
        Add("acc_pass_change", account.ChangePassword);
        Add("acc_change_request", account.RequestAddress);
        Add("acc_change_cancel", account.CancelAddress);
        Add("acc_change_verify", account.VerifyAddress);
        Add("acc_revoke_cancel", account.ConfirmAddress);
        Add("acc_delete_request", account.RequestDeletion);
        Add("acc_delete_cancel", account.CancelDeletion);
        Add("acc_delete_verify", account.Delete);
        Add("acc_list_users", account.ListPlayers);

        var player = new PlayerChanges(realm);
        Add("setname", player.SetName);
        Add("setsex", player.SetSex);
        Add("setflag", player.SetFlag);
        Add("reward", rewards.Take);
        Add("legendbonus", new LegendBonus(realm, rewards).Take);

        var market = new Market(realm);
        Add("exchange", market.Buy);
        Add("sell", market.Sell);
        Add("savepoints", new SavePoints(realm).Save);
        Add("cardreward", new DailyCards(rewards).Take);
        Add("dailyoffer", new DailyOffers(realm, rewards).Answer);
        Add("dailyoffer_opened", _ => "");
        Add("loginstreak_save", LoginStreak.Answer);
        Add("giftcode", new GiftCodes(realm).Redeem);

        var barracks = new Barracks(realm);
        Add("upgrade_soldier", barracks.UpgradeSoldier);
        Add("select_vipskin", barracks.ChooseSkin);
        Add("unlock_castle", barracks.UnlockCastle);
        Add("select_castle", barracks.SelectCastle);

        var profiles = new Profiles(realm);
        Add("profiles", profiles.Show);
        Add("report_user", profiles.Report);
        Add("mygames", PlayedMatch.ShowAll);
        Add("apprating", profiles.Rate);
        Add("qpriv_count", PrivateQuestions.Count);
        Add("qlists", PrivateQuestions.Lists);

        var ranking = new Ranking(realm);
        Add("ranklist", ranking.Show);
        Add("season_positions", ranking.ShowPositions);
        hall.Booked += ranking.NoteBest;

        Add("startgame", waiting.Start);
        Add("startrobot", waiting.FillUp);
        Add("cancelwait", waiting.Cancel);

        var mass = new MassGames(realm, hall, waiting);
        Add("massgame_create", mass.Create);
        Add("massgame_join", mass.Join);

        var rooms = new FriendlyRooms(realm, hall, waiting, numbers);
        Add("room_create", rooms.Create);
        Add("room_enter", rooms.Enter);
        Add("room_exit", rooms.Exit);
        Add("room_invite", rooms.Invite);
        Add("room_kick", rooms.Kick);
        Add("room_public_toggle", rooms.TogglePublic);
        Add("room_public_send", rooms.ListPublic);
        Add("room_start", rooms.Start);
        Add("room_message", rooms.Say);
        Add("friend_game_accept", rooms.AcceptInvitation);
        Add("friend_game_reject", rooms.Exit);

        var friends = new FriendBook(realm, hall);
        Add("friend_list", friends.List);
        Add("friend_invite", friends.Invite);
        Add("friend_accept", friends.Accept);
        Add("friend_reject", friends.Reject);
        Add("friend_break", friends.Break);
        Add("foe_add", friends.AddFoe);
        Add("foe_del", friends.RemoveFoe);

        var letters = new Letters(realm, numbers);
        Add("friend_message", letters.Write);
        Add("friend_get_messages", letters.Read);
        Add("friend_set_messages", letters.MarkRead);
        Add("friend_archive", letters.Keep);
        Add("friend_del_archives", letters.Forget);
        Add("friend_get_archives", letters.ListKept);

        var chat = new ChatRooms(realm, numbers);
        Add("chat_enter", chat.Enter);
        Add("chat_exit", chat.Exit);
        Add("chat_message", chat.Say);
        Add("chat_report", chat.Report);

        var quests = new QuestBook(realm, rewards);
        realm.Told += quests.Check;
        realm.Left += quests.Forget;

        Add(Who.Developer, "wq5r", new TestCommands(rewards).Do);
        AddUnavailable();

        logins.Greetings.AddRange(
        [
            friends.Greet,
            call => call.List(call.Player, LegendBonus.List),
            rewards.Greet,
            call => call.List(call.Player, Reminders.For(call.Player, realm.Calendar)),
            call => call.Afterwards(() => hall.Enter(call.Player)),
            call => call.Afterwards(() => rooms.Return(call.Player)),
            call => call.Afterwards(() => friends.NoticeOnline(call.Player)),
        ]);
        realm.Left += waiting.Remove;
        realm.Left += hall.Leave;
        realm.Left += rooms.Leave;
        realm.Left += chat.Leave;
        realm.Left += friends.NoticeOnline;
    }

    /// <summary>
    /// What the client knows and this server doesn't do. Each gets the word that makes the client tell its player
    /// or lead him back; where the client has none, the word says it plainly.
    /// </summary>
    private void AddUnavailable()
    {
        foreach (var (error, commands) in Unavailable)
        {
            foreach (var command in commands.Split(' ')) Add(command, _ => error);
        }
    }

    private static readonly (string Error, string Commands)[] Unavailable =
    [
        ("library_unopened", "library qmark_load qvote_load qdupl_load qread_load qtest_load qsend_save qpriv_save"),
        ("invalid_question_id", "qmark_save qvote_save qdupl_save qread_save qtest_save qrate_load qrate_save qmark_skip qvote_skip qdupl_skip qread_skip qtest_skip qrate_skip"),
        ("invalid_qid", "qpriv_delete"),
        ("no_such_tournament", "tournament_join tournament_leave tournament_start tournament_message"),
        ("unknown_clanid", "clan_join clan_request_send clan_data report_clan_name"),
        ("not_in_clan", "clan_modify clan_setname clan_leave clan_promote clan_demote clan_kick clan_destroy clan_exchange clan_setflag " +
            "clan_request_accept clan_request_reject clan_invite_send clan_invite_revoke clan_member_recommender " +
            "clan_merge_search clan_merge_request clan_merge_accept clan_merge_reject clan_merge_revoke"),
        ("not_available", "clan_create clan_search clan_recommend clan_request_revoke clan_invite_reject tournament_create islands_start " +
            "get_optional_quests set_optional_quests reset_optional_quests qpriv_list qmark_mark " +
            "season_qlist_info season_qlist_question videoad enable_adsystem acc_remove_user room_info friend_game_invite season_open season_close rate"),
    ];

    public Director Director => director;

    private void Add(string command, Func<Call, string> work) => Add(Who.Player, command, work);

    private void Add(Who who, string command, Func<Call, string> work) => all.Add(command, (who, work));

    /// <summary>Takes one message. Returns whether it was one at all.</summary>
    public bool Handle(Session session, ReadOnlyMemory<byte> text)
    {
        JsonDocument message;
        try
        {
            message = JsonDocument.Parse(text);
        }
        catch (JsonException)
        {
            return false;
        }
        using (message)
        {
            var ask = new Request(message.RootElement);
            realm.Do(() => Route(session, ask));
        }
        return true;
    }

    private void Route(Session session, Request ask)
    {
        switch (ask.Text("type"), session.Player)
        {
            case ("command", _): Answer(session, ask); break;
            case ("action", { } player): hall.Act(player, ask); break;
            case ("booster", { } player): hall.UseBooster(player, ask); break;
            case ("message", { } player): hall.Say(player, ask); break;
            case ("adtrack" or "interstitial" or "pauselog" or "clientlog" or "gamelaglog", var player): logs.Add(player?.Id ?? 0, ask); break;
        }
    }

    private void Answer(Session session, Request ask)
    {
        var word = ask.Text("command");
        var call = new Call(realm, session, word, ask);
        if (director.HasAnswer(word, out var ordered))
        {
            if (ordered is not null) call.Answer(ordered);
            return;
        }
        string error;
        session.Hold();
        try
        {
            error = Refusal(session, word) ?? all[word].Do(call);
        }
        catch (Exception fault)
        {
            // One command that fails must not end the others' evening.
            realm.Log($"Command {word} failed: {fault}");
            error = "internal";
        }
        call.Answer(error);
    }

    private string? Refusal(Session session, string word)
    {
        if (!all.TryGetValue(word, out var command)) return "unknown_command";
        if (command.Who == Who.LoggedOut) return session.Player is null ? null : "already_logged_in";
        if (session.Player is not { } player) return "not_logged_in";
        return command.Who == Who.Developer && !player.Has(Flags.Developer) ? "not_available" : null;
    }

    /// <summary>Scripted matches name a picture by its whole address, which is only known when the server listens.</summary>
    public void ServePicturesFrom(Uri folder) => hall.Pictures = folder;

    public void Dispose()
    {
        waiting.Dispose();
        hall.Dispose();
    }
}
