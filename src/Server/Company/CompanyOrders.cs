using System.Text.Json.Nodes;
using Vexillora.Server.Direction;

namespace Vexillora.Server.Company;

/// <summary>Residents do things when somebody wants to see them.</summary>
sealed class CompanyOrders(Realm realm, Residents residents)
{
    /// <summary>The resident "userid" sends a "command" with the members of "ask"; "error" comes back.</summary>
    [Order("resident")]
    public JsonObject Send(Order order)
    {
        if (!Residents.Is(order.Player.Id)) throw new ArgumentException("The order names a person. Residents have the numbers 101 to 1000.");
        return new JsonObject { ["error"] = residents.Send(order.Player, order.Text("command"), order.Has("ask") ? order.Inner("ask") : []) };
    }

    /// <summary>All that residents have planned happens at once.</summary>
    [Order("company")]
    public void Hurry(Order _)
    {
        residents.Hurry();
        realm.Modules.At<IAtHurry>(module => module.Hurry());
    }
}
