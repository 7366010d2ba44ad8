namespace Vexillora.Client.Clans;

public static class ClanPlaces
{
    /// <summary>Shows a clan's place: the bands are those of the clans' rewards.</summary>
    public static void DrawClan(this TopBadge badge, int position)
    {
        badge.position = ClanV2Helper.GetClanPositionRange(position).position;
        badge.Show(badge.position, badge.position is >= 1 and <= 3 ? "" : position + ".");
    }
}
