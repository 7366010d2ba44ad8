namespace Vexillora.Client.Quests;

/// <summary>The picture of a quest by its name, of one of its levels, or of a custom quest; template "questicon".</summary>
public sealed class AllQuestV2Icons : Component
{
    const string Folder = "quests/", Fallback = Folder + "none";

    public Icon img => Node.Need<Icon>(nameof(img));

    /// <summary>A ring around the picture and the check mark that goes with it; not everywhere.</summary>
    public Element? outline => Node.Find<Element>(nameof(outline));
    public Element? pipe => Node.Find<Element>(nameof(pipe));

    /// <summary>Names without a picture get a common one; without a name there is nothing to see.</summary>
    public void Draw(string id, bool needOutline)
    {
        img.SetActive(id != "");
        img.Picture = id == "" ? "" : GameClient.Interface.Painter.Icons.Has(Folder + id) ? Folder + id : Fallback;
        outline?.SetActive(needOutline && id != "");
        pipe?.SetActive(needOutline && id != "");
    }
}

/// <summary>Shows the one of its pictures that bears a name, with a green glow if wanted.</summary>
public sealed class AllQuestV2BackgroundStars : Component
{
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
