using System.Text.Json;
using Vexillora.Server.Accounts;
using Vexillora.Server.Players;
using Vexillora.Server.Rewards;

namespace Vexillora.Server;

/// <summary>Every command that a client can send, and who may send it. What it does stands in its feature's folder.</summary>
sealed class Commands
{
    private enum Who { LoggedOut, Player, Developer }

    private readonly Realm realm;
    private readonly Dictionary<string, (Who Who, Func<Call, string> Do)> all = [];

    public Commands(Realm realm)
    {
        this.realm = realm;
        var logins = new Logins(realm);
        var account = new AccountChanges(realm, logins);
        var player = new PlayerChanges(realm);
        logins.Greetings.Add(call => call.List(call.Player, LegendBonus.List));

        Add(Who.LoggedOut, "acc_guid_create", logins.CreateGuest);
        Add(Who.LoggedOut, "acc_guid_login", logins.ByGuest);
        Add(Who.LoggedOut, "acc_email_login", logins.ByEmail);
        Add(Who.LoggedOut, "acc_login_request", logins.RequestCode);
        Add(Who.LoggedOut, "acc_login_verify", logins.ByCode);
        Add(Who.LoggedOut, "acc_change_revoke", logins.ByRevokeCode);
        Add(Who.LoggedOut, "acc_query_email", logins.QueryEmail);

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

        Add("setname", player.SetName);
        Add("setsex", player.SetSex);
        Add("setflag", player.SetFlag);
    }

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
        if (ask.Text("type") == "command") Answer(session, ask);
    }

    private void Answer(Session session, Request ask)
    {
        var word = ask.Text("command");
        var call = new Call(realm, session, word, ask);
        string error;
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
}
