using System.Globalization;

namespace Vexillora.Client.Clans;

/// <summary>A clan's coat of arms, told by a code of 13 digits: two colours, pattern, emblem and its colour, frame.</summary>
public sealed class ClanShield : Component
{
    const string DefaultCode = "0102010000100";

    public static readonly string[] patternColors = ["#FFFFFF", "#CC0000", "#0066CC", "#00A308", "#000000", "#8100B4"];
    public static readonly string[] iconColors = ["#FFFFFF", "#FFFFFF", "#D27638", "#BED0DB", "#FFCC00"];

    /// <summary>The clan level that each choice needs.</summary>
    public static readonly int[] patternColorUnlock = [0, 0, 0, 1, 4, 7], patternUnlock = [0, 0, 2, 3, 5, 6], iconUnlock = new int[24], iconColorUnlock = [0, 0, 1, 4, 7];

    public Icon shield = null!, generatorPattern1 = null!, generatorPattern2 = null!, generatorIcon = null!, frame = null!;
    public Element generator = null!;

    /// <summary>The code that was drawn last, and its parts.</summary>
    public string id = "", color1 = "01", color2 = "02", pattern = "01", icon = "001", iconColor = "01", frameId = "00", fid = "";

    public void Draw(string code) => DrawGenerator(code);
    public void DrawGeneratorDefault() => DrawGenerator(DefaultCode);

    public void DrawGenerator(string code)
    {
        // As a number the code loses its first 0.
        var digits = (code.Length == 12 ? "0" : "") + code.Replace("CLANSHIELD_", "").Replace("_", "");
        if (digits.Length != 13 || !digits.All(char.IsAsciiDigit) || digits.All(digit => digit == '0')) digits = DefaultCode;

        generator.SetActive(true);
        shield.SetActive(false);
        (id, color1, color2, pattern, icon, iconColor, frameId) = (digits, digits[..2], digits[2..4], digits[4..6], digits[6..9], digits[9..11], digits[11..]);
        generatorPattern1.Flat = Pick(patternColors, color1);
        Layer(generatorPattern2, "clan/pattern-", pattern, Pick(patternColors, color2));
        Layer(generatorIcon, "clan/icon-", icon, Pick(iconColors, iconColor));
        if (Number(frameId) != 0) DrawFrameIndex(Number(frameId));
    }

    public void DrawFrameIndex(int index) => DrawFrame("clan/frame-" + index);

    public void DrawFrame(string name)
    {
        frame.SetActive(true);
        if (!GameClient.Interface.Painter.Icons.Has(name)) return;
        frame.Picture = fid = name;
    }

    /// <summary>A part that the art doesn't have is left out.</summary>
    static void Layer(Icon layer, string pictures, string number, string color)
    {
        var name = pictures + Number(number);
        layer.SetActive(Number(number) != 0 && GameClient.Interface.Painter.Icons.Has(name));
        if (layer.ActiveSelf) (layer.Picture, layer.Flat) = (name, color);
    }

    static string Pick(string[] colors, string number) => colors[Math.Min(Number(number), colors.Length - 1)];
    static int Number(string digits) => int.Parse(digits, CultureInfo.InvariantCulture);
}
