using System.Text.Json.Nodes;
using Vexillora.Server.Lobby;
using Vexillora.Server.Players;
using Vexillora.Server.Simulation;

namespace Vexillora.Server.Chat;

/// <summary>Lets computer players write in the public chat room: they answer greetings, questions and their own names, and break a long silence.</summary>
sealed class LeagueComputerPlayers(Realm realm, ComputerPlayers computerPlayers, ChatRooms rooms, FriendlyRooms friendlyRooms)
{
    /// <summary>Seconds without a message after which a computer player writes in the public room.</summary>
    const int LongSilence = 600;

    /// <summary>Lets a computer player answer a person's message in the public room. If the message names a computer player, that one answers.</summary>
    [RespondTo("chat_message", 4, 15)]
    public void Answer(Player actor, PlannedAction action)
    {
        if (!IsLeague(action)) return;
        var (person, text) = (realm.Players.Find(action.For)!, (string?)action.Asked["message"] ?? "");
        var speaker = computerPlayers.PartnersFor(person).FirstOrDefault(partner => text.Contains(partner.Name, StringComparison.CurrentCultureIgnoreCase)) ?? actor;
        var answer = ComputerPlayers.Answer(text, speaker, person);
        if (answer == "" && text.Contains('?')) answer = Sentences.In(person, "words");
        if (answer != "" && !HasSaid(answer, person)) Say(speaker, person, answer);
    }

    /// <summary>
    /// Lets a computer player write in the public room when somebody opens it after a long silence. He invites players to his match room,
    /// or tells his season points.
    /// </summary>
    [RespondTo("chat_enter", 5, 15)]
    public void BreakSilence(Player actor, PlannedAction action)
    {
        if (!IsLeague(action)) return;
        var person = realm.Players.Find(action.For)!;
        if (rooms.LeagueMessages(person).LastOrDefault() is { } last && (realm.Calendar.Now - last.Time < LongSilence || last.Author == actor.Id)) return;
        var theirs = friendlyRooms.All.Where(room => ComputerPlayers.Is(room.Owner.Id) && room.Owner.Language == person.Language);
        var room = theirs.FirstOrDefault(room => room.IsPublic && room.FreeSeat >= 0);
        if (room is not null) Say(room.Owner, person, Sentences.In(person, "table", room.Code));
        else Say(actor, person, Sentences.In(person, "points", actor.Season.Points));
    }

    static bool IsLeague(PlannedAction action) => (int?)action.Asked["roomtype"] == ChatRooms.League;

    /// <summary>
    /// Whether a computer player has given this answer in one of the last six messages of the public chat room for the person's language.
    /// </summary>
    bool HasSaid(string answer, Player person) => rooms.LeagueMessages(person).TakeLast(6).Any(line => ComputerPlayers.Is(line.Author) && line.Text.EndsWith(answer));

    /// <summary>
    /// Lets a computer player write in the public chat room for the person's language, but never two messages in a row. His first message says that
    /// he is a computer player.
    /// </summary>
    void Say(Player actor, Player person, string words)
    {
        var said = rooms.LeagueMessages(person);
        if (said.LastOrDefault()?.Author == actor.Id) return;
        if (!said.Any(line => line.Author == actor.Id) && words != Sentences.In(person, "tin")) words = $"{words} {Sentences.In(person, "tin")}";
        computerPlayers.Send(actor, "chat_message", new JsonObject { ["roomtype"] = ChatRooms.League, ["message"] = words });
    }
}
