using System.Text.Json.Nodes;
using Vexillora.Server.Players;

namespace Vexillora.Server.Direction;

/// <summary>What is to happen, and for whom. A member that is missing reads as empty, 0 or false, or is told as a mistake where nothing works without it.</summary>
sealed class Order(Realm realm, JsonObject members)
{
    /// <summary>The one whom "userid" names.</summary>
    public Player Player => realm.Players.Find(Number("userid")) ?? throw new ArgumentException("The order names no player of this server.");

    public bool Has(string member) => members[member] is not null;

    public string Text(string member) => (string?)members[member] ?? "";

    public int Number(string member, int otherwise = 0) => (int?)members[member] ?? otherwise;

    public double Real(string member) => (double?)members[member] ?? 0;

    public bool Flag(string member) => (bool?)members[member] ?? false;

    public JsonObject Inner(string member) =>
        members[member] as JsonObject ?? throw new ArgumentException($"The order needs an object called {member}.");
}
