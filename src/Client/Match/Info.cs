using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Match;

// News of the running match. Each message makes a new record.

/// <summary>Somebody waits, acts or leaves; or the match was closed.</summary>
public sealed class Info
{
    public string type = "";

    /// <summary>"gamewait", "gameclosed", "gameleft" or "action".</summary>
    public string info = "";

    /// <summary>With "action": "answer", "guess" or "select".</summary>
    public string action = "";

    public long gameid;
    public int userid;

    /// <summary>The answer, guess or area; -1 while it is the others' secret.</summary>
    public int value;

    public int good;
    public string error = "";

    /// <summary>How long the answer took; with "gamewait" how long the choice is open.</summary>
    public int seconds;

    public int start, langid;
    public string mapid = "";
    public int gametype;
    public string p1 = "", p2 = "", p3 = "";

    /// <summary>The wait can't be left.</summary>
    public bool fake;

    /// <summary>Computer players are offered.</summary>
    public bool robot;
}

/// <summary>What a booster has brought.</summary>
public sealed class Booster
{
    public string type = "", booster = "", error = "";

    /// <summary>"half": the two wrong answers that go.</summary>
    public List<int> wrongs = [];

    /// <summary>"answ": how many in a hundred gave each answer.</summary>
    public List<int> answers = [];

    public int average, minimum, maximum;
}

/// <summary>An emote, a ready-made sentence, or a hint to the partner ("#TERID:" and an area).</summary>
public sealed class MessageData
{
    public const string AreaHint = "#TERID:";

    public string type = "", message = "", error = "";
    public int from, value;

    public bool IsHint => message.Contains(AreaHint);

    /// <summary>It is the key of a ready-made sentence.</summary>
    public bool IsSentence => !IsHint && !VxSoldier.emotionAnimationsStatic.Contains(message) && !Lang.Get(message).Contains("missing:");
}
