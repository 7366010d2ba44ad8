using System.Text.Json.Nodes;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Lobby;

/// <summary>Lets computer players use rooms: they keep a few open, join public rooms with a free seat, chat, and leave when nothing happens.</summary>
sealed class RoomComputerPlayers : ILoginHandler, IDisposable
{
    /// <summary>
    /// Number of rooms that computer players keep open, and seconds without activity after which a computer player leaves somebody else's room.
    /// </summary>
    const int MinRooms = 3, QuietSeconds = 180;

    static readonly TimeSpan checkInterval = TimeSpan.FromMinutes(1);

    readonly Realm realm;
    readonly ComputerPlayers computerPlayers;
    readonly FriendlyRooms rooms;
    readonly ITimer timer;

    public RoomComputerPlayers(Realm realm, ComputerPlayers computerPlayers, FriendlyRooms rooms)
    {
        this.realm = realm;
        this.computerPlayers = computerPlayers;
        this.rooms = rooms;
        timer = realm.CreateTimer(KeepRoomsOpen);
    }

    public void OnLogin(Call call) => call.RunAfterwards(KeepRoomsOpen);

    /// <summary>Keeps at least three rooms open that were created by computer players. Every player who is online finds one in his language.</summary>
    void KeepRoomsOpen()
    {
        if (!realm.Options.ComputerPlayersAct || realm.Online.Count == 0) return;
        timer.Change(checkInterval, Timeout.InfiniteTimeSpan);
        var abandoned = RoomsOfComputerPlayers.Where(room => !SimulatedLife.IsAwake(room.Owner.Id, realm.Calendar.Now)).ToArray();
        foreach (var room in abandoned) computerPlayers.Send(room.Owner, "room_exit", []);

        foreach (var person in realm.Online.Select(session => session.Player!).ToArray())
        {
            if (!RoomsOfComputerPlayers.Any(room => room.Owner.Language == person.Language)) Open(computerPlayers.Pick(person));
        }
        while (RoomsOfComputerPlayers.Count() < MinRooms)
        {
            if (!Open(PickHost())) return;
        }
    }

    IEnumerable<Room> RoomsOfComputerPlayers => rooms.All.Where(room => ComputerPlayers.Is(room.Owner.Id));

    /// <summary>Picks a computer player to open a room for a language in which no computer player has a room yet; null if nobody can.</summary>
    Player? PickHost()
    {
        return computerPlayers.All.Where(CanHost).OrderBy(_ => Random.Shared.Next()).FirstOrDefault();

        bool CanHost(Player player)
        {
            if (RoomsOfComputerPlayers.Any(room => room.Owner.Language == player.Language)) return false;
            return SimulatedLife.IsAwake(player.Id, realm.Calendar.Now, forSeconds: 3600) && rooms.RoomOf(player) is null;
        }
    }

    /// <summary>Lets a computer player open a public room. Returns whether this succeeded.</summary>
    bool Open(Player? host)
    {
        if (host is null) return false;
        var (kind, map) = (host.Id % 3) switch
        {
            0 => (32, Languages.Maps[host.Language]),
            1 => (42, ""),
            _ => (12, "FANTASY"),
        };
        var request = new JsonObject { ["gametype"] = kind, ["mapid"] = map, ["themes"] = QuestionStore.EveryTopic };
        return computerPlayers.Send(host, "room_create", request) == "" && computerPlayers.Send(host, "room_public_toggle", []) == "";
    }

    /// <summary>Lets a computer player accept a friend's invitation to a room.</summary>
    [RespondTo("room_invite", 4, 10)]
    public void Come(Player actor, PlannedAction action) => computerPlayers.Send(actor, "friend_game_accept", new JsonObject { ["friendid"] = action.For });

    /// <summary>Lets a computer player join a room that a person has just made public.</summary>
    [RespondTo("room_public_toggle", 8, 20)]
    public void SitDown(Player actor, PlannedAction action) => Join(actor, action);

    /// <summary>
    /// Lets a computer player join a person who has entered a computer player's room. If the room is already full, the match starts.
    /// </summary>
    [RespondTo("room_enter", 5, 12)]
    public void FillUp(Player actor, PlannedAction action)
    {
        if (RoomOfPerson(action) is not { } room || !ComputerPlayers.Is(room.Owner.Id)) return;
        if (room.FreeSeat >= 0) Join(actor, action);
        else Start(room.Owner, action);
    }

    void Join(Player actor, PlannedAction action)
    {
        if (RoomOfPerson(action) is not { IsPublic: true, FreeSeat: >= 0 } room || rooms.RoomOf(actor) is not null) return;
        if (computerPlayers.Send(actor, "room_enter", new JsonObject { ["code"] = room.Code }) != "" || rooms.RoomOf(actor) != room) return;
        var person = realm.Players.Find(action.For)!;
        Say(actor, Sentences.In(person, "greeting", person.Name));
        computerPlayers.Plan(Leave, actor, person.Id, QuietSeconds);
        if (room.FreeSeat >= 0 && computerPlayers.Pick(person) is { } next) computerPlayers.Plan(SitDown, next, person.Id, 12);
        else if (ComputerPlayers.Is(room.Owner.Id)) computerPlayers.Plan(Start, room.Owner, person.Id, 8);
    }

    /// <summary>
    /// Lets a computer player announce the match in his full room. He starts it a few seconds later, so that a person in the room can finish writing
    /// a message.
    /// </summary>
    public void Start(Player actor, PlannedAction action)
    {
        if (!MayBegin(actor, action)) return;
        Say(actor, Sentences.In(realm.Players.Find(action.For)!, "all here"));
        computerPlayers.Plan(Begin, actor, action.For, 8);
    }

    /// <summary>Lets a computer player start the match in his room.</summary>
    public void Begin(Player actor, PlannedAction action)
    {
        if (MayBegin(actor, action)) computerPlayers.Send(actor, "room_start", []);
    }

    /// <summary>
    /// Whether a computer player can start a match in his room. He starts only the first one; after that, a person in the room decides.
    /// </summary>
    bool MayBegin(Player actor, PlannedAction action) => RoomOfPerson(action) is { FreeSeat: < 0, Matches: 0 } room && room.Owner == actor;

    /// <summary>Lets a computer player leave somebody else's room when nothing has happened there for a while.</summary>
    public void Leave(Player actor, PlannedAction action)
    {
        if (rooms.RoomOf(actor) is not { } room || room.Owner == actor) return;
        var quiet = (int)(realm.Calendar.Now - room.LastActivity);
        if (quiet >= QuietSeconds) computerPlayers.Send(actor, "room_exit", []);
        else computerPlayers.Plan(Leave, actor, action.For, Math.Max(1, QuietSeconds - quiet));
    }

    /// <summary>Lets a computer player answer a person's chat message in the room where both are.</summary>
    [RespondTo("room_message", 3, 8)]
    public void Answer(Player actor, PlannedAction action)
    {
        if (RoomOfPerson(action)?.People.FirstOrDefault(player => ComputerPlayers.Is(player.Id)) is not { } neighbour) return;
        var person = realm.Players.Find(action.For)!;
        if (ComputerPlayers.Answer((string?)action.Asked["message"] ?? "", neighbour, person) is not "" and var words) Say(neighbour, words);
    }

    void Say(Player actor, string words) => computerPlayers.Send(actor, "room_message", new JsonObject { ["message"] = words });

    Room? RoomOfPerson(PlannedAction action) => realm.Players.Find(action.For) is { } person ? rooms.RoomOf(person) : null;

    public void Dispose() => timer.Dispose();
}
