using SkiaSharp;

namespace Vexillora.Client.Match;

/// <summary>A colour for a player or team, in three shades: for land on parchment maps, for land on other maps, and for the interface.</summary>
public sealed record GamePlayerColorData(int id, SKColor map1Color, SKColor map2Color, SKColor UIColor);

/// <summary>Manages the colours of players and teams: a table of all colours, and the entries that are used in the current match.</summary>
public sealed class GamePlayerColorsManager
{
    public static readonly GamePlayerColorsManager instance = new();

    /// <summary>
    /// All colours, by their id. Shades of red are dark and shades of green are bright, so that colour-blind players can tell them apart.
    /// </summary>
    public readonly GamePlayerColorData[] colorTable =
    [
        // Columns: id, land on parchment maps, land on all other maps, interface. Land is paler, so that names on it stay readable.
        Color(0, 0x45424E, 0x3B3846, 0x4A4152),  // black
        Color(1, 0x96281F, 0x96281F, 0x96281F),  // red
        Color(2, 0x3A649B, 0x3768A8, 0x2C6CC6),  // blue
        Color(3, 0x78A648, 0x78AD42, 0x78AD42),  // green
        Color(4, 0xC98A2B, 0xCF8E28, 0xD98A14),  // amber
        Color(5, 0x7B4FA0, 0x7F52AC, 0x8347BE),  // purple
        Color(6, 0x2F8C8C, 0x2C9090, 0x16868C),  // teal
        Color(7, 0xC0613A, 0xC6623A, 0xDB6424),  // orange
        Color(8, 0xB85C83, 0xBE5C88, 0xD2528A),  // pink
        Color(9, 0x8A5A3C, 0x8C5A3A, 0x8C5430),  // brown
        Color(10, 0x8F9A34, 0x93A034, 0x849414), // olive
        Color(11, 0x4F93B8, 0x4C98C2, 0x3296CC), // sky
        Color(12, 0x7A2F3A, 0x7E2E3C, 0x8C2436), // wine
        Color(13, 0x2E4A78, 0x2C4A80, 0x26478E), // navy
        Color(14, 0x33613F, 0x306440, 0x1E6440), // pine
        Color(15, 0xB7A03C, 0xBEA63A, 0xC4A218), // mustard
        Color(16, 0x9A83BE, 0x9E86C6, 0x9678CE), // lavender
        Color(17, 0x6FA98A, 0x6CAE8C, 0x50AA80), // mint
        Color(18, 0xD08A78, 0xD48A78, 0xE07E6A), // salmon
        Color(19, 0x7F8894, 0x808A98, 0x7A8696), // steel
        Color(20, 0xA9987A, 0xAE9C7C, 0xAA9468), // sand
    ];

    /// <summary>
    /// Indices of the entries in <see cref="colorTable"/> that are currently used as "red", "blue", "green" and "black". They can be changed for a
    /// match of two teams.
    /// </summary>
    public int redIndex = 1, blueIndex = 2, greenIndex = 3, blackIndex;

    /// <summary>Colour of land without an owner.</summary>
    public SKColor defaultMap = new(0xFFDDCBA0);

    /// <summary>Creates an entry of the table. "parchment" and "other" are the colours of land on parchment maps and on all other maps.</summary>
    static GamePlayerColorData Color(int id, uint parchment, uint other, uint ui) =>
        new(id, new SKColor(0xFF000000 | parchment), new SKColor(0xFF000000 | other), new SKColor(0xFF000000 | ui));

    public static void SetDefaultColors()
    {
        SetGameEngineV2Color("black", 0);
        SetGameEngineV2Color("red", 1);
        SetGameEngineV2Color("blue", 2);
        SetGameEngineV2Color("green", 3);
        GameEngineV2Main.defaultArea = instance.defaultMap;
    }

    /// <summary>
    /// Sets the colour that the name "red", "blue", "green" or "black" stands for. "index" is its position in <see cref="colorTable"/>.
    /// </summary>
    public static void SetGameEngineV2Color(string color, int index)
    {
        var entry = instance.colorTable[index];
        SetColors(color, entry.map1Color, entry.map2Color, entry.UIColor);
        switch (color)
        {
            case "red": instance.redIndex = index; break;
            case "blue": instance.blueIndex = index; break;
            case "green": instance.greenIndex = index; break;
            case "black": instance.blackIndex = index; break;
        }
    }

    /// <summary>
    /// Applies the colours that the teams of a mass duel (two large teams) have chosen. A team without valid colours keeps its normal one.
    /// </summary>
    public static void SetGameEngineV2CustomColorsFromGameData()
    {
        foreach (var player in GameEngineV2Main.gameData!.Seats)
        {
            var parts = player.colors.Split(',');
            if (parts.Length < 3) continue;
            if (ParseColor(parts[0]) is { } map1 && ParseColor(parts[1]) is { } map2 && ParseColor(parts[2]) is { } ui) SetColors(player.color, map1, map2, ui);
        }
    }

    /// <summary>Sets the shades in which a player's colour is drawn.</summary>
    /// <param name="color">Name of the player's colour, such as "red".</param>
    /// <param name="map1">Shade for his land on maps that look like parchment.</param>
    /// <param name="map2">Shade for his land on other maps.</param>
    /// <param name="ui">Shade for the interface.</param>
    static void SetColors(string color, SKColor map1, SKColor map2, SKColor ui)
    {
        var land = GameEngineV2Main.mapDesingIndex == 1 ? map1 : map2;
        switch (color)
        {
            case "red": (GameEngineV2Main.red, GameEngineV2Main.redUI) = (land, ui); break;
            case "blue": (GameEngineV2Main.blue, GameEngineV2Main.blueUI) = (land, ui); break;
            case "green": (GameEngineV2Main.green, GameEngineV2Main.greenUI) = (land, ui); break;
            case "black": (GameEngineV2Main.black, GameEngineV2Main.blackUI) = (land, ui); break;
        }
    }

    /// <summary>
    /// Reads a colour of 3, 4, 6 or 8 hexadecimal digits: red, green, blue, and optionally opacity. Returns null if it is invalid.
    /// </summary>
    static SKColor? ParseColor(string digits)
    {
        digits = digits.Trim();
        if (digits.Length is 3 or 4) digits = string.Concat(digits.Select(digit => $"{digit}{digit}"));
        if (digits.Length == 6) digits += "FF";
        return digits.Length == 8 && digits.All(char.IsAsciiHexDigit) ? SKColor.Parse(digits[6..] + digits[..6]) : null;
    }
}
