namespace Vexillora.Client.Core;

/// <summary>Badge for a player's place in the all-time ranking: gold for the whole world, silver for the players of his language.</summary>
public sealed class HallOfFameBadge : Component
{
    /// <summary>The player's places in the all-time rankings of the whole world and of his language.</summary>
    public int alltime_global_pos, alltime_local_pos;

    /// <summary>
    /// Shows the player's place in the world, or else among players of his language, if it is among the first 1000. Returns the shown place, or 0 for
    /// none; a parameter of -1 keeps the previous value.
    /// </summary>
    public int Draw(int alltime_local_pos, int alltime_global_pos)
    {
        if (alltime_local_pos != -1) this.alltime_local_pos = alltime_local_pos;
        if (alltime_global_pos != -1) this.alltime_global_pos = alltime_global_pos;
        var isGold = this.alltime_global_pos is >= 1 and <= 1000;
        var isSilver = !isGold && this.alltime_local_pos is >= 1 and <= 1000;
        var place = 0;
        if (isGold) place = this.alltime_global_pos;
        if (isSilver) place = this.alltime_local_pos;
        var badge = Node.Need<Icon>("Badge");
        badge.SetActive(place > 0);
        badge.Tint = isGold ? "goldtier" : "silver";
        badge.Color = isGold ? "" : "silver";
        // The better the place, the larger the medal.
        badge.Scale = place switch { 1 => 1.12f, <= 10 => 1, <= 100 => .92f, _ => .84f };
        var label = Node.Need<Element>("Place");
        label.SetActive(place > 0);
        label.Tint = isGold ? "goldtier" : "silver";
        Node.SetText("positionField", place + ".");
        return place;
    }
}

/// <summary>Badge for a place in a ranking list.</summary>
public sealed class TopBadge : Component
{
    /// <summary>Position of the ring around the number, relative to the middle of the badge and as a fraction of its height.</summary>
    const float AboveMiddle = -7 / 64f;

    /// <summary>Place in the ranking list, from 1.</summary>
    public int position;

    /// <summary>
    /// Shows the badge for a place, and returns the last place of its range, such as 50 for places 11 to 50; 0 for places after 1000. A position of
    /// -1 keeps the previous one.
    /// </summary>
    public int Draw(int position)
    {
        if (position != -1) this.position = position;
        var band = this.position switch
        {
            < 1 or > 1000 => 0,
            <= 3 => this.position,
            <= 10 => 10,
            <= 50 => 50,
            _ => (this.position + 99) / 100 * 100,
        };
        Show(band, band <= 3 ? "" : this.position + ".");
        return band;
    }

    /// <summary>Shows the badge for places that bring the same gems, such as "≤50" for places 11 to 50.</summary>
    /// <param name="last">Last of these places. Each of the first three places has gems of its own.</param>
    public void DrawRange(int last) => Show(last, last <= 3 ? "" : "≤" + last);

    /// <summary>Shows the badge for a range of places in a ranking, with a text on it.</summary>
    /// <param name="band">Last place of the range, such as 50; each range has its own badge. 0 for a faded badge.</param>
    public void Show(int band, string text)
    {
        var picture = Node.Need<Icon>("img");
        picture.IconName = band == 0 ? "places/other" : "places/" + band;
        picture.Fade = band == 0 ? .5f : 1;
        var label = Node.Need<Text>("positionField");
        label.Value = text;
        label.Y = AboveMiddle * ((Element)Node).Height.Units;
        label.Scale = Math.Min(1, 3.2f / text.Length); // long numbers must fit into the ring
    }
}
