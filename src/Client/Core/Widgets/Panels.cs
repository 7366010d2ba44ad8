namespace Vexillora.Client.Core;

/// <summary>Shows one of several panels at a time.</summary>
public sealed class PanelControl : Component
{
    public List<Node> groups = [];

    protected override void Created()
    {
        if (groups.Count == 0) groups = [.. Node.Children];
        if (groups.Count > 0) Showgroups(groups[0]);
    }

    public void OnButtonClick(Node group) => Showgroups(group);

    /// <summary>Shows this panel and hides all others.</summary>
    public void Showgroups(Node group)
    {
        foreach (var other in groups) other.SetActive(other == group);
    }
}

/// <summary>Holds the elements of a player's panel, such as his points and his clan, so that other classes can fill them in.</summary>
public sealed class InfoPanel : Component
{
    public Element? smallShield, bigShield, clanShield, clanNamePlaceholder, muteEmote, muteMsg;
    public Text? points1, points2, clanName;

    protected override void Created() => Binding.Fill(this, Node);
}
