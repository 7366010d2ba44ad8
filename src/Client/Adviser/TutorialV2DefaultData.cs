namespace Vexillora.Client.Adviser;

/// <summary>Parameters for opening the advisor pop-up with <see cref="TutorialV2.Show"/>.</summary>
public sealed class TutorialV2DefaultData
{
    /// <summary>Id of the page beside the character, as set with <see cref="AdvisorPageAttribute"/>.</summary>
    public string id = "ingame";

    /// <summary>Name of the character and his pose, such as "ADVISOR_TALK".</summary>
    public string character = "default";

    /// <summary>Text in the speech bubble, and the address of an image (unused).</summary>
    public string message = "", picUrl = "";

    /// <summary>Name of the illustration. Only used if the pop-up explains a step of a new player's first match.</summary>
    public string picId = "";

    /// <summary>
    /// Milliseconds until the next step follows automatically. Only used if the pop-up explains a step of a new player's first match.
    /// </summary>
    public float duration;

    /// <summary>Additional data for the page. If the field "no" is true, the pop-up has a close button.</summary>
    public JsonValue extraData = JsonValue.Missing;
}

/// <summary>
/// Interface for components on a page of the advisor pop-up that need <see cref="TutorialV2DefaultData.extraData"/>. They receive it before
/// their first frame.
/// </summary>
public interface ContentExtraDataBase
{
    void InitFromJson(JsonValue json);
}
