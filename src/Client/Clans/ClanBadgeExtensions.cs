namespace Vexillora.Client.Clans;

/// <summary>Adds a method for clans to <see cref="TopBadge"/>, a badge that shows a position in a ranking.</summary>
public static class ClanBadgeExtensions
{
    /// <summary>Shows the position of a clan in the ranking. Positions that bring the same reward share a badge.</summary>
    public static void DrawClan(this TopBadge badge, int position)
    {
        badge.position = ClanV2Helper.GetClanPositionRange(position).position;
        badge.Show(badge.position, badge.position is >= 1 and <= 3 ? "" : position + ".");
    }
}
