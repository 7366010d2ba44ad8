using System.Text.Json.Nodes;
using Vexillora.Server.Players;

namespace Vexillora.Server.Testing;

/// <summary>
/// An instruction from a test to the server, such as to start a match or change the date. Missing JSON members are read as "", 0 or false.
/// </summary>
sealed class TestOrder(Realm realm, JsonObject members)
{
    /// <summary>The player whose id the test has passed as "userid". Throws an exception if there is none.</summary>
    public Player Player => realm.Players.Find(Number("userid")) ?? throw new ArgumentException("The order names no player of this server.");

    /// <summary>Whether the test's instruction contains a JSON member of this name.</summary>
    public bool Has(string member) => members[member] is not null;

    /// <summary>Returns the text of a JSON member; "" if it is missing.</summary>
    public string Text(string member) => (string?)members[member] ?? "";

    public int Number(string member, int otherwise = 0) => (int?)members[member] ?? otherwise;

    public double Double(string member) => (double?)members[member] ?? 0;

    /// <summary>Returns the value of a boolean JSON member; false if it is missing.</summary>
    public bool Flag(string member) => (bool?)members[member] ?? false;

    /// <summary>Returns a JSON member that is itself an object. Throws an exception if it is missing.</summary>
    public JsonObject Inner(string member) =>
        members[member] as JsonObject ?? throw new ArgumentException($"The order needs an object called {member}.");
}
