namespace Vexillora.Client.Net;

// What the client says to the server are records: their public fields go out as one JSON object, in the order in which they
// are declared. Names, also the odd ones, are the protocol's.

/// <summary>Any message; the type tells its kind.</summary>
public abstract class Record(string type)
{
    public string type = type;
}

/// <summary>A request outside a match, answered by a reply with the same command word.</summary>
public abstract class CommandRecord(string command) : Record("command")
{
    public string command = command;
}

/// <summary>A move inside a match, answered by the next state of the match.</summary>
public abstract class ActionRecord(string action) : Record("action")
{
    public string action = action;
}
