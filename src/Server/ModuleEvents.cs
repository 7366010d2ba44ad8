using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server;

/// <summary>Base of the interfaces by which modules take part in an event, such as a player's login.</summary>
interface IModuleEvent;

/// <summary>
/// A module that takes part in a player's login, for example by sending him the list of tournaments. It is called when his own data are about to be
/// sent.
/// </summary>
interface ILoginHandler : IModuleEvent
{
    void OnLogin(Call call);
}

/// <summary>A module that does something when a player goes offline.</summary>
interface ILogoutHandler : IModuleEvent
{
    void OnLogout(Player player);
}

/// <summary>
/// A module that adds JSON members to the message with a player's own data ("mydata"). It must always add all of them, even unchanged ones.
/// </summary>
interface IMyDataContributor : IModuleEvent
{
    void AddToMyData(Player player, JsonObject data);
}

/// <summary>A module that does something after a player's own data ("mydata") have been sent to him.</summary>
interface IMyDataSentHandler : IModuleEvent
{
    void OnMyDataSent(Player player);
}

/// <summary>A module that uses the result of a player's match. It is called before the result is sent to the player.</summary>
interface IMatchResultHandler : IModuleEvent
{
    void OnMatchResult(Player player, MatchResult result);
}

/// <summary>A module that does something when a player begins a match, and when he has left the match's last screen.</summary>
interface IMatchObserver : IModuleEvent
{
    void OnMatchStart(Player player);
    void OnMatchLeft(Player player);
}

/// <summary>
/// A module that does something at the end of a player's day, week or season, before the counters of that period, such as today's matches, are reset.
/// If he was offline then, this happens at his next login.
/// </summary>
interface IPeriodEndHandler : IModuleEvent
{
    void OnPeriodEnd(Player player, Period period);
}

/// <summary>
/// Period after which players' counters, such as today's points, are reset. The end of a season is also the end of a week and a day.
/// </summary>
enum Period { Day, Week, Season }

/// <summary>A module that, for tests, can immediately do what its computer players would do within the next hours.</summary>
interface IFastForward : IModuleEvent
{
    void FastForward();
}
