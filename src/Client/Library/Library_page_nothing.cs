namespace Vexillora.Client.Library;

/// <summary>Review page that tells the player that there is nothing for him to review.</summary>
public sealed class Library_page_nothing : Component
{
    /// <summary>Message that there is nothing to review.</summary>
    public Text t1 = null!;

    Picture LIBRARIAN_TALK_1 = null!;

    protected override void Created()
    {
        t1.Value = Lang.Get("library_page_nothing_t1");
        TutorialV2.LoadImage(LIBRARIAN_TALK_1);
    }

    public void Draw() { }
}
