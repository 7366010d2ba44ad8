namespace Vexillora.Client.Core;

/// <summary>A place among the best of all times: gold for the whole world, silver for the player's language.</summary>
public sealed class HallOfFameBadge : Component
{
    public int alltime_global_pos, alltime_local_pos;

    /// <summary>Shows the badge and tells the place on it, 0 for none. -1 keeps a place as it was.</summary>
    public int Draw(int alltime_local_pos, int alltime_global_pos)
    {
        if (alltime_local_pos != -1) this.alltime_local_pos = alltime_local_pos;
        if (alltime_global_pos != -1) this.alltime_global_pos = alltime_global_pos;
        var isGold = this.alltime_global_pos is >= 1 and <= 1000;
        var place = isGold ? this.alltime_global_pos : this.alltime_local_pos is >= 1 and <= 1000 ? this.alltime_local_pos : 0;
        var badge = Node.Need<Icon>("Badge");
        badge.SetActive(place > 0);
        badge.Tint = isGold ? "goldtier" : "silver";
        badge.Flat = isGold ? "" : "silver";
        // The better the place, the larger the medal.
        badge.Scale = place switch { 1 => 1.12f, <= 10 => 1, <= 100 => .92f, _ => .84f };
        var label = Node.Need<Element>("Place");
        label.SetActive(place > 0);
        label.Tint = isGold ? "goldtier" : "silver";
        Node.Say("positionField", place + ".");
        return place;
    }
}

/// <summary>A place in a ranklist.</summary>
public sealed class TopBadge : Component
{
    public int position;

    /// <summary>Shows a player's place and tells its band. -1 keeps the place as it was.</summary>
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

    /// <summary>Shows a band of places: the first three have pictures of their own.</summary>
    public void Show(int band, string text)
    {
        var picture = Node.Need<Icon>("img");
        picture.Picture = band is >= 1 and <= 3 ? "places/" + band : "places/other";
        picture.Fade = band == 0 ? .5f : 1;
        Node.Say("positionField", text);
    }
}
