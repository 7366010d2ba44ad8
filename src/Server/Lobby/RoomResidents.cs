using System.Text.Json.Nodes;
using Vexillora.Server.Company;
using Vexillora.Server.Players;

namespace Vexillora.Server.Lobby;

/// <summary>What residents do in rooms.</summary>
sealed class RoomResidents(Residents residents)
{
    [After("room_invite", 4, 10)]
    public void Come(Player me, Deed deed) => residents.Send(me, "friend_game_accept", new JsonObject { ["friendid"] = deed.For });
}
