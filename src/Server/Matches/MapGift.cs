namespace Vexillora.Server.Matches;

/// <summary>A gift on free land: who first owns the area finds it. It never changes points.</summary>
public sealed class MapGift(Board board)
{
    /// <summary>The look, by the season; empty for none.</summary>
    public string Name { get; private set; } = "";

    /// <summary>Where it lies; 0 once everybody has seen it being found.</summary>
    public int Area { get; private set; }

    /// <summary>The seat that found it.</summary>
    public int Finder { get; private set; }

    /// <summary>Lays it on free land, not next to a castle if there is such.</summary>
    public void Place(string name, Random luck)
    {
        int[] free = [.. board.Free];
        int[] far = [.. free.Where(area => !board.Map.Neighbours(area).Any(next => board[next].IsCastle))];
        if (free.Length == 0) return;
        (Name, Area) = (name, luck.Pick(far.Length > 0 ? far : free));
    }

    /// <summary>Before each picture: the first one with a new owner shows who found it, the next one shows it no more.</summary>
    public void Follow()
    {
        if (Finder > 0) Area = 0;
        else if (Area > 0) Finder = board[Area].Owner;
    }
}
