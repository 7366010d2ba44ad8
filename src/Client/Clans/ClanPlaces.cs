namespace Vexillora.Client.Clans;

public static class ClanPlaces
{
    /// <summary>Shows a clan's position in the ranking. Positions with the same reward have the same badge.</summary>
    public static void DrawClan(this TopBadge badge, int position)
    {
        badge.position = ClanV2Helper.GetClanPositionRange(position).position;
        badge.Show(badge.position, badge.position is >= 1 and <= 3 ? "" : position + ".");
    }
}
