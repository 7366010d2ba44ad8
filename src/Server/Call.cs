using System.Text.Json.Nodes;
using Vexillora.Server.Accounts;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server;

/// <summary>
/// One command on its way: who asks, what he asks, and what goes back. Clients rely on the order: first the reply,
/// then what the command brought about (rewards above all), then the new player data, then lists.
/// </summary>
sealed class Call(Realm realm, Session session, string command, Request ask)
{
    readonly List<Player> changed = [];
    readonly List<Player> changedFirst = [];
    readonly List<(int To, Message Message)> lists = [];
    readonly List<Action> afterwards = [];

    public Session Session => session;
    public Request Ask => ask;

    /// <summary>The one who asks, also when his session ends meanwhile; commands that need no login don't use it.</summary>
    public Player Player { get; set; } = session.Player!;
    public Account Account { get; } = session.Account!;

    /// <summary>The reply, for members beside the error word.</summary>
    public JsonObject Reply => reply ??= new() { ["type"] = "command", ["command"] = command, ["error"] = "" };

    JsonObject? reply;

    /// <summary>Stores a player and, if he is online, tells him.</summary>
    public void Changed(Player player)
    {
        realm.Players.Save(player);
        if (!changed.Contains(player)) changed.Add(player);
    }

    /// <summary>The same for what a client must know when it reads the reply.</summary>
    public void ChangedFirst(Player player)
    {
        realm.Players.Save(player);
        changedFirst.Add(player);
    }

    public void List(Player to, Message message) => List(to.Id, message);

    public void List(int to, Message message) => lists.Add((to, message));

    /// <summary>Something that sends messages of its own and needs a client that knows its player.</summary>
    public void Afterwards(Action action) => afterwards.Add(action);

    public void Answer(string error)
    {
        var broughtAbout = session.Release();
        foreach (var player in changedFirst) realm.TellMyData(player);
        if (reply is null) session.Send(new Message(command, error));
        else
        {
            reply["error"] = error;
            session.Send(reply);
        }
        foreach (var message in broughtAbout) session.Send(message);
        foreach (var player in changed) realm.TellMyData(player);
        foreach (var (to, message) in lists) realm.Tell(to, message);
        foreach (var action in afterwards) realm.Try("What follows a command", action);
    }
}
