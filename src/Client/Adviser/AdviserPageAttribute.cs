namespace Vexillora.Client.Adviser;

/// <summary>
/// Marks the controller of a page in the adviser pop-up. The page's layout has the same name, and its id opens it:
/// <c>TutorialV2.Show(new TutorialV2DefaultData { id = "join_clan", … }, false);</c>
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class AdviserPageAttribute(string id) : Attribute
{
    public string Id => id;
}
