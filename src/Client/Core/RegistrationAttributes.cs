namespace Vexillora.Client.Core;

/// <summary>Base of the attributes by which <see cref="AttributeRegistry"/> finds methods and fields.</summary>
public abstract class RegisteredMemberAttribute : Attribute;

/// <summary>Registers a method under a name, by which <see cref="AttributeRegistry"/> finds it.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public abstract class RegisteredMethodAttribute(string name) : RegisteredMemberAttribute
{
    public string Name => name;
}

/// <summary>
/// Registers a static method that handles the server's messages of one type: <c>[HandlesMessage("clanlist")] static void HandleClanList(JsonValue
/// message) => …</c>
/// </summary>
public sealed class HandlesMessageAttribute(string type) : RegisteredMethodAttribute(type);

/// <summary>
/// Registers a method that runs when the player clicks OK in the message box with this callback id. Instance methods are called on all active
/// components that have a method of that name: <c>[OnOk("LEAVE_CLAN")] void OnClanLeaveAlertCallback() => …</c>
/// </summary>
public sealed class OnOkAttribute(string callbackId) : RegisteredMethodAttribute(callbackId);

/// <summary>Registers a method that runs when the player clicks Cancel in the message box with this callback id.</summary>
public sealed class OnCancelAttribute(string callbackId) : RegisteredMethodAttribute(callbackId);

/// <summary>
/// Marks a dictionary that says, by command, what the client does when the server answers:
/// <c>[Replies] static readonly Dictionary&lt;string, ReplyRule> rules = new() { … }</c>
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RepliesAttribute : RegisteredMemberAttribute;
