using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Match;

// Messages from the server during a match.

/// <summary>Message about a match: a player waits for opponents, has made a move or has left, or the match is closed.</summary>
public sealed class Info
{
    /// <summary>Type of the message; always "info".</summary>
    public string type = "";

    /// <summary>
    /// Kind of message: "gamewait" (waiting for opponents), "action" (a player has made a move), "gameleft" (a player has left), "gameclosed", or
    /// "leave" (leaving was refused).
    /// </summary>
    public string info = "";

    /// <summary>Kind of move in an "action" message: "answer", "guess" or "select" (an area).</summary>
    public string action = "";

    public long gameid;
    /// <summary>Id of the player who has answered a question, chosen an area, or left the match.</summary>
    public int userid;

    /// <summary>
    /// The player's move: number of the answer or area, or the guess. Other players receive -1 instead of his answer, or 0 in coop matches.
    /// </summary>
    public int value;

    /// <summary>
    /// In coop matches, the answer is right if "good" equals "value". In a message about the local player's answer, "good" is the number of the right
    /// answer.
    /// </summary>
    public int good;
    public string error = "";

    /// <summary>Seconds that the player took to answer. In a "gamewait" message: seconds until his wait for opponents ends.</summary>
    public int seconds;

    /// <summary>Unused fields of the server's messages.</summary>
    public int start, langid;
    public string mapid = "";
    /// <summary>Kind of match, a value of <see cref="Main.GAMETYPES"/>.</summary>
    public int gametype;
    /// <summary>Unused fields of the server's messages.</summary>
    public string p1 = "", p2 = "", p3 = "";

    /// <summary>Whether the waiting screen hides its leave button, in spite of the name.</summary>
    public bool fake;

    /// <summary>Whether the player can fill the empty seats with bots instead of waiting.</summary>
    public bool robot;
}

/// <summary>The server's reply after the player has used a booster card. Contains the card's effect.</summary>
public sealed class Booster
{
    /// <summary>Type of the message (always "booster"), name of the booster, and error code if it couldn't be used.</summary>
    public string type = "", booster = "", error = "";

    /// <summary>Numbers of the two wrong answers that the booster "half" removes.</summary>
    public List<int> wrongs = [];

    /// <summary>Percentage of people who chose each answer, from the booster "answ".</summary>
    public List<int> answers = [];

    /// <summary>Number near the right answer, as a help from the booster card "aver".</summary>
    public int average;
    /// <summary>Smallest and largest number of a range that contains the right answer, as a help from the booster card "rang".</summary>
    public int minimum, maximum;
}

/// <summary>
/// Message from a player to the others in the match: an emote, a predefined sentence, chat text, or a hint to the partner ("#TERID:"
/// and an area number).
/// </summary>
public sealed class MessageData
{
    /// <summary>Beginning of a hint to the partner in a coop match. The number of the area that the player suggests follows.</summary>
    public const string AreaHint = "#TERID:";

    /// <summary>Type of the message (always "message"), its text, and an error code, which is always empty.</summary>
    public string type = "", message = "", error = "";
    /// <summary>User id of the sender, and an unused number.</summary>
    public int from, value;

    public bool IsHint => message.Contains(AreaHint);

    /// <summary>Whether the message is the key of a predefined sentence.</summary>
    public bool IsSentence => !IsHint && !VxSoldier.emotionAnimationsStatic.Contains(message) && !Lang.Get(message).Contains("missing:");
}
