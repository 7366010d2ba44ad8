namespace Vexillora.Server.Matches;

/// <summary>A gift that lies on a free area of the map. The first player who owns this area gets it.</summary>
public sealed class MapGift(Board board)
{
    /// <summary>Name of the gift, such as "EASTER" for an Easter egg; empty if there is none. <see cref="Holidays.Gifts"/> lists all.</summary>
    public string Name { get; private set; } = "";

    /// <summary>Area on which the gift lies; 0 if there is none, or if a player has taken it.</summary>
    public int Area { get; private set; }

    /// <summary>Seat number of the player who has found the gift; 0 for none.</summary>
    public int Finder { get; private set; }

    /// <summary>Puts a gift on a free area, if possible not next to a castle.</summary>
    /// <param name="name">Name of the gift, such as "EASTER" for an Easter egg. <see cref="Holidays.Gifts"/> lists all.</param>
    public void Place(string name, Random random)
    {
        int[] free = [.. board.Free];
        int[] awayFromCastles = [.. free.Where(area => !board.Map.Neighbours(area).Any(neighbour => board[neighbour].IsCastle))];
        if (free.Length == 0) return;
        (Name, Area) = (name, random.Pick(awayFromCastles.Length > 0 ? awayFromCastles : free));
    }

    /// <summary>
    /// Checks whether a player has found the gift. If so, the gift stays on the map for one more message, so that clients can show who found it.
    /// </summary>
    public void UpdateFinder()
    {
        if (Finder > 0) Area = 0;
        else if (Area > 0) Finder = board[Area].Owner;
    }
}
