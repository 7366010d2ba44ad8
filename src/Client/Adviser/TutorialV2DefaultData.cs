namespace Vexillora.Client.Adviser;

/// <summary>What the advisor says, and how.</summary>
public sealed class TutorialV2DefaultData
{
    /// <summary>The page beside the message, see <see cref="TutorialV2.dynamicContents"/>.</summary>
    public string id = "ingame";

    /// <summary>The figure and its pose; a name in the layout.</summary>
    public string character = "default";

    public string message = "", picUrl = "";

    /// <summary>The illustration of a step in a match.</summary>
    public string picId = "";

    /// <summary>Milliseconds.</summary>
    public float duration;

    /// <summary>For the page. "no" gives the player a button to close without an answer.</summary>
    public JsonValue extraData = JsonValue.Missing;
}

/// <summary>A page part that wants the extra data of whoever opened the pop-up, before its first frame.</summary>
public interface ContentExtraDataBase
{
    void InitFromJson(JsonValue json);
}
