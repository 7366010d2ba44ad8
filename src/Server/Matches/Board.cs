using System.Text;

namespace Vexillora.Server.Matches;

/// <summary>One area of a running match.</summary>
public sealed class Land(int area)
{
    public int Area => area;

    /// <summary>The seat that owns it, 0 for nobody.</summary>
    public int Owner { get; set; }

    public int Value { get; set; }

    /// <summary>A castle has up to three; one on other land is a fortress.</summary>
    public int Towers { get; set; }

    public bool IsCastle { get; set; }

    /// <summary>The byte that clients read: owner, castle, towers and a code for the value.</summary>
    public int Code => (Owner << 6) | (IsCastle ? 1 << 5 : 0) | (Towers << 3) | Value switch
    {
        Rules.Castle => 1,
        Rules.Conquered => 2,
        Rules.Taken => 3,
        Rules.Rested => 4,
        _ => 0,
    };
}

/// <summary>The land of a match: who has what, and what may be chosen.</summary>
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

    /// <summary>Those of the areas that lie next to the seat's land; has it no such neighbour, all of them.</summary>
    public IReadOnlyList<int> Within(int seat, IEnumerable<int> areas)
    {
        int[] all = [.. areas];
        int[] near = [.. all.Where(area => map.Neighbours(area).Any(next => this[next].Owner == seat))];
        return near.Length > 0 ? near : all;
    }

    public void Build(int seat, int area)
    {
        var land = this[area];
        (land.Owner, land.Value, land.Towers, land.IsCastle) = (seat, Rules.Castle, Rules.Towers, true);
    }

    public void Take(int seat, int area, int value) => (this[area].Owner, this[area].Value) = (seat, value);

    /// <summary>Land worth as much or more keeps its value.</summary>
    public void Conquer(int seat, int area) => Take(seat, area, Math.Max(Rules.Conquered, this[area].Value));

    /// <summary>The castle is a ruin now, and everything that its owner had goes to the conqueror.</summary>
    public void Fall(int loser, int conqueror)
    {
        if (CastleOf(loser) is { } castle) castle.IsCastle = false;
        foreach (var land in lands.Where(land => land.Owner == loser)) land.Owner = conqueror;
    }

    /// <summary>Two hexadecimal digits an area, area 1 first.</summary>
    public override string ToString()
    {
        var text = new StringBuilder(lands.Length * 2);
        foreach (var land in lands) text.Append(land.Code.ToString("X2"));
        return text.ToString();
    }

    /// <summary>Areas as bits, area 1 lowest.</summary>
    public static int Bits(IEnumerable<int> areas) => areas.Aggregate(0, (bits, area) => bits | 1 << (area - 1));
}
