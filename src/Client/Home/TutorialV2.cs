namespace Vexillora.Client.Home;

/// <summary>What the advisor says, and how.</summary>
public sealed class TutorialV2DefaultData
{
    public string id = "", character = "", message = "";
}

/// <summary>The advisor who explains things.</summary>
public static class TutorialV2
{
    public static void Show(TutorialV2DefaultData data, bool immediately) => Main.AlertDraw("", data.message, true, false, "");
}
