namespace Vexillora.Client.Adviser;

/// <summary>Parameters of the adviser pop-up, see <see cref="TutorialV2.Show"/>.</summary>
public sealed class TutorialV2DefaultData
{
    /// <summary>Id of the page that is shown beside the figure, see <see cref="AdviserPageAttribute"/>.</summary>
    public string id = "ingame";

    /// <summary>Name of the figure and its pose, such as "ADVISOR_TALK".</summary>
    public string character = "default";

    public string message = "", picUrl = "";

    /// <summary>Name of the illustration for a step of a tutorial match.</summary>
    public string picId = "";

    /// <summary>Time for a step of a tutorial match, in milliseconds.</summary>
    public float duration;

    /// <summary>Additional data for the page. If "no" is true, the pop-up has a close button.</summary>
    public JsonValue extraData = JsonValue.Missing;
}

/// <summary>A component of a page that needs <see cref="TutorialV2DefaultData.extraData"/> before its first frame.</summary>
public interface ContentExtraDataBase
{
    void InitFromJson(JsonValue json);
}
