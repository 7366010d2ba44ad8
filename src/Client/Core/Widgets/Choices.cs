namespace Vexillora.Client.Core;

/// <summary>Buttons for the ten topics of questions, each of which can be selected.</summary>
public sealed class TopicButtons : Component
{
    public IEnumerable<Element> All => ((Element)Node).Elements;

    /// <summary>Shows which topics are selected.</summary>
    /// <param name="topics">Bit mask of the selected topics. The lowest bit stands for the topic of the first button.</param>
    public void Draw(int topics)
    {
        foreach (var (i, button) in All.Index()) Mark(button, (topics >> i & 1) == 1);
    }

    /// <summary>Shows a topic's button as selected (bright, with a check mark) or not selected (pale, with a plus sign).</summary>
    public static void Mark(Element button, bool chosen)
    {
        button.State = chosen ? "selected" : "";
        button.Need<Element>("ICON").Opacity = chosen ? 1 : .3f;
        button.Need<Element>("Text").Opacity = chosen ? 1 : .6f;
        button.Show("ON", chosen);
        button.Show("ADD", !chosen);
    }
}

/// <summary>Small image of a map. In lists from which the player chooses a map, it can have a check mark and a padlock.</summary>
public sealed class MapPicture : Component
{
    /// <summary>Id of the map, in upper or lower case; "random" for a random map.</summary>
    public string Map { get => Node.Need<Art>("Land").Data; set => Node.Need<Art>("Land").Data = value; }

    /// <summary>
    /// Shows or hides the check mark ("isChosen") and the padlock ("isLocked"). If "isOpen" is false, the map is pale, because the player can't
    /// select it.
    /// </summary>
    public void Draw(bool isChosen, bool isLocked = false, bool isOpen = true)
    {
        ((Element)Node).State = isChosen ? "selected" : "";
        Node.Show("Mark", isChosen);
        Node.Show("Lock", isLocked);
        Node.Need<Art>("Land").Opacity = isOpen ? 1 : .4f;
    }
}
