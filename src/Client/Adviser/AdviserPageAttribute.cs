namespace Vexillora.Client.Adviser;

/// <summary>
/// Marks the controller of a page that stands beside whoever speaks; its layout has the same name. What opens it names the id:
/// <c>TutorialV2.Show(new TutorialV2DefaultData { id = "join_clan", … }, false);</c>
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class AdviserPageAttribute(string id) : Attribute
{
    public string Id => id;
}
