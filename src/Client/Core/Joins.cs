namespace Vexillora.Client.Core;

/// <summary>On what the game finds by itself.</summary>
public abstract class MarkAttribute : Attribute;

/// <summary>A method that is found by the name that others call it by. It stands in its area; no list tells of it.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public abstract class JoinAttribute(string name) : MarkAttribute
{
    public string Name => name;
}

/// <summary>Takes a message of the server, by its type: <c>[Told("clanlist")] static void TakeList(JsonValue message) => …</c></summary>
public sealed class ToldAttribute(string type) : JoinAttribute(type);

/// <summary>
/// What the OK of a message box does, by its callback id. A static method is called. A method of a screen is told to all that have
/// one of its name, as with every broadcast: <c>[OnOk("LEAVE_CLAN")] void OnClanLeaveAlertCallback() => …</c>
/// </summary>
public sealed class OnOkAttribute(string callbackId) : JoinAttribute(callbackId);

/// <summary>A refused question mostly changes nothing; here it leads somewhere.</summary>
public sealed class OnNoAttribute(string callbackId) : JoinAttribute(callbackId);

/// <summary>
/// A table of what the answers to an area's commands do: <c>[Replies] static readonly Dictionary&lt;string, ReplyRule> rules = new() { … }</c>
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RepliesAttribute : MarkAttribute;
