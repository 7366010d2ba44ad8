namespace Vexillora.Client.Clans;

/// <summary>Extends <see cref="TopBadge"/>, a badge for positions of players, so that it can show the position of a clan.</summary>
public static class ClanBadgeExtensions
{
    /// <summary>Shows the position of a clan in the ranking. From the fourth on, positions that bring the same reward share a badge.</summary>
    public static void DrawClan(this TopBadge badge, int position)
    {
        badge.position = ClanV2Helper.GetClanPositionRange(position).position;
        if (position is >= 1 and <= 3) badge.Show(position, "");
        else badge.Show(badge.position, position + ".");
    }
}
