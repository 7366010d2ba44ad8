namespace Vexillora.Client.Net;

// Most messages to the server are records. Their public fields are sent as a JSON object, in the order of declaration. The protocol
// defines the fields' names, even odd ones.

/// <summary>Base of the messages to the server. "type" tells what kind of message it is.</summary>
public abstract class Record(string type)
{
    public string type = type;
}

/// <summary>A request that isn't a move in a match. The server's answer contains the same "command".</summary>
public abstract class CommandRecord(string command) : Record("command")
{
    public string command = command;
}

/// <summary>An action in a match, such as a move or the rating of a question. If it changes the match, the server sends the new state.</summary>
public abstract class ActionRecord(string action) : Record("action")
{
    public string action = action;
}
