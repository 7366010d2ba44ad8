namespace Vexillora.Client.Library;

/// <summary>Window that asks what is wrong with a question: its text, an answer, or its topic.</summary>
[DeveloperScreen(IsWindow = true)]
public sealed class Library_dialog_error_type : Component
{
    /// <summary>Toggles for what is wrong: the question's text, an answer, or the topic.</summary>
    public Toggle toggle1 = null!, toggle2 = null!, toggle3 = null!;

    protected override void Shown() => Draw();

    public void Draw()
    {
        foreach (var (index, toggle) in ((Toggle[])[toggle1, toggle2, toggle3]).Index())
        {
            toggle.IsOn = false;
            toggle.Node.SetText("Label", Lang.Get($"library_error_type_{index + 1}"));
        }
    }

    public void OnClose() => Node.SetActive(false);
}
