using System.Text.Json.Nodes;
using Vexillora.Server.Testing;

namespace Vexillora.Server.Simulation;

/// <summary>Handles orders by which tests make computer players act immediately.</summary>
sealed class ComputerPlayerTestOrders(Realm realm, ComputerPlayers computerPlayers)
{
    /// <summary>
    /// Sends a command as a computer player, for tests. The order contains his id ("userid"), the command's name ("command") and its parameters
    /// ("ask").
    /// </summary>
    /// <returns>The command's error code as "error"; empty on success.</returns>
    [TestOrder("resident")]
    public JsonObject Send(TestOrder order)
    {
        if (!ComputerPlayers.Is(order.Player.Id)) throw new ArgumentException("The order names a person. Computer players have the numbers 101 to 1000.");
        return new JsonObject { ["error"] = computerPlayers.Send(order.Player, order.Text("command"), order.Has("ask") ? order.Inner("ask") : []) };
    }

    /// <summary>Makes computer players immediately do everything that they have planned.</summary>
    [TestOrder("company")]
    public void Hurry(TestOrder _)
    {
        computerPlayers.RunAllActions();
        realm.Modules.Notify<IFastForward>(module => module.FastForward());
    }
}
