namespace Vexillora.Client.Core;

/// <summary>The ten topics of questions, each chosen or not.</summary>
public sealed class TopicButtons : Component
{
    public IEnumerable<Element> All => ((Element)Node).Elements;

    /// <param name="topics">The chosen ones as bits, the first topic lowest.</param>
    public void Draw(int topics)
    {
        foreach (var (i, button) in All.Index()) Mark(button, (topics >> i & 1) == 1);
    }

    /// <summary>What is chosen is bright and bears a check mark; the rest is pale and can be added.</summary>
    public static void Mark(Element button, bool chosen)
    {
        button.State = chosen ? "selected" : "";
        foreach (var part in (string[])["ICON", "Text"]) button.Need<Element>(part).Opacity = chosen ? 1 : part == "ICON" ? .3f : .6f;
        button.Show("ON", chosen);
        button.Show("ADD", !chosen);
    }
}

/// <summary>The picture of a map, alone or as one of several to choose from.</summary>
public sealed class MapPicture : Component
{
    /// <summary>The map's id in any letter case; "random" for one by lot.</summary>
    public string Map { get => Node.Need<Art>("Land").Data; set => Node.Need<Art>("Land").Data = value; }

    /// <summary>A locked map bears its padlock also for those who may open it; to the others it is pale, and a press may tell why.</summary>
    public void Draw(bool isChosen, bool isLocked = false, bool isOpen = true)
    {
        ((Element)Node).State = isChosen ? "selected" : "";
        Node.Show("Mark", isChosen);
        Node.Show("Lock", isLocked);
        Node.Need<Art>("Land").Opacity = isOpen ? 1 : .4f;
    }
}
