namespace Vexillora.Server;

/// <summary>Base of the attributes that register a method under a name. Such methods are found by reflection, so they needn't be listed anywhere.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
abstract class RegisteredMethodAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>Who can send a command: logged-in players, clients before login, or only developers.</summary>
enum Who { Player, LoggedOut, Developer }

/// <summary>
/// Registers a method as the handler of a client's command. The method looks like <c>string Create(Call call)</c> and returns an error code, or "" if
/// it succeeded.
/// </summary>
sealed class CommandAttribute(string name, Who who = Who.Player) : RegisteredMethodAttribute(name)
{
    /// <summary>Which clients can send the command.</summary>
    public Who Who => who;
}

/// <summary>
/// Registers a method as the handler of a test order, by which tests make something happen on the server (see SCRIPTS.md). The method looks like
/// <c>void Open(TestOrder order)</c>, or returns a JsonObject as the reply.
/// </summary>
sealed class TestOrderAttribute(string name) : RegisteredMethodAttribute(name);

/// <summary>
/// Registers a method that prepares a player's data for a certain test, for example as a streamer (who hosts matches for an audience). The method
/// looks like <c>void Streamer(Player player)</c>.
/// </summary>
sealed class ExampleAttribute(string name) : RegisteredMethodAttribute(name);
