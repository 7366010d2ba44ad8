using System.Text;

namespace Vexillora.Server.Matches;

/// <summary>An area of the map in a running match: its owner, value and buildings.</summary>
public sealed class Land(int area)
{
    /// <summary>Number of the area on the map.</summary>
    public int Area => area;

    /// <summary>Seat number of the player who owns the area; 0 if it is free.</summary>
    public int Owner { get; set; }

    /// <summary>Points that the area brings to its owner.</summary>
    public int Value { get; set; }

    /// <summary>Number of towers: up to three on a castle. Other land can have one, which makes it a fortress.</summary>
    public int Towers { get; set; }

    public bool IsCastle { get; set; }

    /// <summary>The area as clients read it, in one byte: owner, castle, towers, and a code for its value.</summary>
    public int Code => (Owner << 6) | (IsCastle ? 1 << 5 : 0) | (Towers << 3) | ValueCode;

    /// <summary>Code by which clients recognize the area's points: 1 stands for 1000 points, 2 for 400, 3 for 200, 4 for 300, 0 for none.</summary>
    int ValueCode => Value switch
    {
        Rules.Castle => 1,
        Rules.Conquered => 2,
        Rules.Taken => 3,
        Rules.LastTaken => 4,
        _ => 0,
    };
}

/// <summary>The map of a running match: who owns which area, and what is built there.</summary>
public sealed class Board(GameMap map)
{
    readonly Land[] lands = [.. Enumerable.Range(1, map.Areas).Select(area => new Land(area))];

    public GameMap Map => map;
    public IReadOnlyList<Land> Lands => lands;
    public Land this[int area] => lands[area - 1];

    public IEnumerable<int> Free => AreasOf(0);

    public IEnumerable<int> AreasOf(int seat) => lands.Where(land => land.Owner == seat).Select(land => land.Area);

    public Land? CastleOf(int seat) => lands.FirstOrDefault(land => land.IsCastle && land.Owner == seat);

    public int ValueOf(int seat) => lands.Where(land => land.Owner == seat).Sum(land => land.Value);

    /// <summary>Returns those of the given areas that border on a player's land, or all of them if none does.</summary>
    public IReadOnlyList<int> PreferBordering(int seat, IEnumerable<int> areas)
    {
        int[] all = [.. areas];
        int[] bordering = [.. all.Where(area => map.Neighbours(area).Any(neighbour => this[neighbour].Owner == seat))];
        return bordering.Length > 0 ? bordering : all;
    }

    /// <summary>Gives a player an area with his castle, which has all its towers.</summary>
    public void Build(int seat, int area)
    {
        var land = this[area];
        land.Owner = seat;
        land.Value = Rules.Castle;
        land.Towers = Rules.Towers;
        land.IsCastle = true;
    }

    public void SetOwner(int seat, int area, int value) => (this[area].Owner, this[area].Value) = (seat, value);

    /// <summary>Gives an area to its conqueror. It is now worth <see cref="Rules.Conquered"/> points, unless it was already worth more.</summary>
    public void Conquer(int seat, int area) => SetOwner(seat, area, Math.Max(Rules.Conquered, this[area].Value));

    /// <summary>Turns a player's castle into a ruin, and gives all his land to the conqueror.</summary>
    public void TakeOver(int loser, int conqueror)
    {
        if (CastleOf(loser) is { } castle) castle.IsCastle = false;
        foreach (var land in lands.Where(land => land.Owner == loser)) land.Owner = conqueror;
    }

    /// <summary>Returns the <see cref="Land.Code"/> of all areas for clients, each as two hexadecimal digits.</summary>
    public override string ToString()
    {
        var text = new StringBuilder(lands.Length * 2);
        foreach (var land in lands) text.Append(land.Code.ToString("X2"));
        return text.ToString();
    }

    /// <summary>Returns the areas as a bit mask, in which area 1 is the lowest bit.</summary>
    public static int Bits(IEnumerable<int> areas) => areas.Aggregate(0, (bits, area) => bits | 1 << (area - 1));
}
