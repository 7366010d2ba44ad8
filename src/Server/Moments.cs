using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server;

/// <summary>A moment in a player's life that modules take part in, by one of the interfaces below.</summary>
interface IMoment;

/// <summary>He has logged in and gets lists behind his own data.</summary>
interface IAtLogin : IMoment
{
    void Greet(Call call);
}

/// <summary>He has gone.</summary>
interface IAtLeaving : IMoment
{
    void Leave(Player player);
}

/// <summary>His own data go out; every member that clients know must be in them.</summary>
interface IInMyData : IMoment
{
    void Describe(Player player, JsonObject data);
}

/// <summary>He has heard the newest about himself.</summary>
interface IAfterMyData : IMoment
{
    void Follow(Player player);
}

/// <summary>A match of his is over and in his book, and he doesn't know yet.</summary>
interface IAtResult : IMoment
{
    void Book(Player player, MatchResult result);
}

/// <summary>He has sat down to a match, or he has left its last screen and can do something else.</summary>
interface IAroundMatch : IMoment
{
    void Sit(Player player);
    void Return(Player player);
}

/// <summary>His last day here is over, perhaps long ago. What he did in it is still there and will be forgotten right afterwards.</summary>
interface IAtTurn : IMoment
{
    void Turn(Player player, Period over);
}

/// <summary>What has ended: a season ends with its last week, a week with its last day.</summary>
enum Period { Day, Week, Season }

/// <summary>Somebody wants to see at once what residents would do in the next hours.</summary>
interface IAtHurry : IMoment
{
    void Hurry();
}
