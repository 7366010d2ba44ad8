using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server;

/// <summary>Base of the interfaces by which modules take part in an event, such as a player's login.</summary>
interface IModuleEvent;

/// <summary>A module that sends lists to a player who logs in, after his own data.</summary>
interface IAtLogin : IModuleEvent
{
    void OnLogin(Call call);
}

/// <summary>A module that does something when a player goes offline.</summary>
interface IAtLogout : IModuleEvent
{
    void OnLogout(Player player);
}

/// <summary>A module that adds members to a player's own data ("mydata"). Clients need every member each time.</summary>
interface IInMyData : IModuleEvent
{
    void AddToMyData(Player player, JsonObject data);
}

/// <summary>A module that does something after a player's own data ("mydata") have been sent to him.</summary>
interface IAfterMyData : IModuleEvent
{
    void OnMyDataSent(Player player);
}

/// <summary>A module that uses the result of a player's match, before it is sent to him.</summary>
interface IAtMatchResult : IModuleEvent
{
    void OnMatchResult(Player player, MatchResult result);
}

/// <summary>A module that does something when a player begins a match, and when he has left its last screen.</summary>
interface IAroundMatch : IModuleEvent
{
    void OnMatchStart(Player player);
    void OnMatchLeft(Player player);
}

/// <summary>
/// A module that does something at the end of a player's day, week or season, before its counts are reset. If he was offline then, this
/// happens at his next login.
/// </summary>
interface IAtPeriodEnd : IModuleEvent
{
    void OnPeriodEnd(Player player, Period over);
}

/// <summary>The longest period that has ended: the end of a season also ends its last week, and that of a week its last day.</summary>
enum Period { Day, Week, Season }

/// <summary>A module that can do at once what its computer players would do within the next hours, for tests.</summary>
interface IFastForward : IModuleEvent
{
    void FastForward();
}
