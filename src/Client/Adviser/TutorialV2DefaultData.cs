namespace Vexillora.Client.Adviser;

/// <summary>Parameters for opening the advisor pop-up with <see cref="TutorialV2.Show"/>.</summary>
public sealed class TutorialV2DefaultData
{
    /// <summary>
    /// Id of the content that the pop-up shows beside the speaking character. <see cref="AdvisorPageAttribute"/> assigns these ids.
    /// </summary>
    public string id = "ingame";

    /// <summary>Name of the speaking character's image in Assets/Advisors, such as "ADVISOR_TALK".</summary>
    public string character = "default";

    /// <summary>Text in the speech bubble, and the address of an image (unused).</summary>
    public string message = "", picUrl = "";

    /// <summary>Name of the illustration. Only used if the pop-up explains a rule during a new player's first matches.</summary>
    public string picId = "";

    /// <summary>
    /// Milliseconds until the match continues automatically. Only used if the pop-up explains a rule during a new player's first matches.
    /// </summary>
    public float duration;

    /// <summary>Additional data for the page. If the field "no" is true, the pop-up has a close button.</summary>
    public JsonValue extraData = JsonValue.Missing;
}

/// <summary>
/// Interface for contents of the advisor pop-up that need data from the caller, such as the two clans of a merger. The data are in
/// <see cref="TutorialV2DefaultData.extraData"/>.
/// </summary>
public interface ContentExtraDataBase
{
    /// <summary>Receives the caller's data before the content is drawn for the first time.</summary>
    void InitFromJson(JsonValue json);
}
