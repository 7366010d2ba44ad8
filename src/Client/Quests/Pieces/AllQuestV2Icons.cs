namespace Vexillora.Client.Quests;

/// <summary>Icon of a quest, or of one of its levels. Layout template "questicon".</summary>
public sealed class AllQuestV2Icons : Component
{
    /// <summary>Folder of the quest icons.</summary>
    const string Folder = "quests/";

    /// <summary>Icon for quests that have none of their own.</summary>
    const string Fallback = Folder + "none";

    public Icon img => Node.Need<Icon>(nameof(img));

    /// <summary>Ring around the icon; null in templates without one.</summary>
    public Element? outline => Node.Find<Element>(nameof(outline));

    /// <summary>Check mark on the icon, in spite of the name; null in templates without one.</summary>
    public Element? pipe => Node.Find<Element>(nameof(pipe));

    /// <summary>
    /// Shows the icon of the quest with the name "id", or nothing if the name is empty. "needOutline" also shows the ring and the check mark.
    /// </summary>
    public void Draw(string id, bool needOutline)
    {
        img.SetActive(id != "");
        var picture = GameClient.Interface.Painter.Icons.Has(Folder + id) ? Folder + id : Fallback;
        img.IconName = id == "" ? "" : picture;
        outline?.SetActive(needOutline && id != "");
        pipe?.SetActive(needOutline && id != "");
    }
}

/// <summary>Shows one of several background images for a quest's icon, and can put a green glow around it.</summary>
public sealed class AllQuestV2BackgroundStars : Component
{
    /// <summary>Name of the element that glows around the icon.</summary>
    const string Glow = "outline";

    public void Draw(string id, bool needOutline)
    {
        foreach (var star in ((Element)Node).Elements)
        {
            star.SetActive(star.Name == id);
            star.Find(Glow)?.Destroy();
            if (needOutline && star.Name == id) star.Add(new Element(Glow) { Style = "quest.glow", Width = Length.Rest, Height = Length.Rest }, 0);
        }
    }
}
