namespace Vexillora.Client.DevTools;

/// <summary>Developer screen that shows the standard frames of pages and windows.</summary>
[DeveloperScreen]
public sealed class FrameSheet : Component
{
    VexlToggleGroup pages = null!;
    Element window = null!;

    protected override void Created() => pages.Draw(pages.allChildren[0]);

    void SelectTab(Button tab) => pages.Draw((Element)tab.Node);
    void ShowLoading() => LoadingRibbon.Show();
    void OpenWindow() => window.SetActive(true);
    void CloseWindow() => window.SetActive(false);
}
