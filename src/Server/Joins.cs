namespace Vexillora.Server;

/// <summary>A method that is found by itself, by the name that others call it by.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
abstract class JoinAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>Who may send a command.</summary>
enum Who { Player, LoggedOut, Developer }

/// <summary>Does a command that clients send: <c>string Create(Call call)</c>, which returns the word for an error, or "".</summary>
sealed class CommandAttribute(string name, Who who = Who.Player) : JoinAttribute(name)
{
    public Who Who => who;
}

/// <summary>Carries out an order of <see cref="Direction.Director"/>: <c>void Open(Order order)</c>, or with a JsonObject that goes back.</summary>
sealed class OrderAttribute(string name) : JoinAttribute(name);

/// <summary>Makes a player an example that orders know by name: <c>void Streamer(Player player)</c>.</summary>
sealed class ExampleAttribute(string name) : JoinAttribute(name);
