using System.Globalization;

namespace Vexillora.Client.Match;

/// <summary>
/// One area as the match tells it: a byte of owner (2 bits), castle (1), towers (2) and kind (3), written in two hexadecimal
/// digits.
/// </summary>
public readonly record struct Land(int Code)
{
    static readonly int[] values = [0, 1000, 400, 200, 300, 0, 0, 0];

    /// <summary>The seat that has it; 0 for free land.</summary>
    public int Owner => Code >> 6;

    public bool HasCastle => (Code & 0x20) != 0;
    public int Towers => Code >> 3 & 3;
    public int Value => values[Code & 7];

    /// <summary>What is left of a fallen castle.</summary>
    public bool IsRuin => Value == 1000 && !HasCastle;

    /// <summary>All areas of a match in their order; what is no pair of digits ends them.</summary>
    public static IEnumerable<Land> All(string areas)
    {
        for (var i = 0; i + 1 < areas.Length && int.TryParse(areas.AsSpan(i, 2), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var code); i += 2)
            yield return new(code);
    }

    /// <summary>The area of a number, from 1; free land without value where there is none.</summary>
    public static Land Of(string areas, int area) => area < 1 ? default : All(areas).ElementAtOrDefault(area - 1);
}
