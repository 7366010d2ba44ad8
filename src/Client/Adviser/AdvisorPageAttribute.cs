namespace Vexillora.Client.Adviser;

/// <summary>
/// Marks the component of a page in the advisor pop-up. The page's layout must have the same name as the class. The id opens the page:
/// <c>TutorialV2.Show(new TutorialV2DefaultData { id = "join_clan", … }, false);</c>
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class AdvisorPageAttribute(string id) : Attribute
{
    public string Id => id;
}
