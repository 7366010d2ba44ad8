using System.Globalization;

namespace Vexillora.Client.Clans;

/// <summary>
/// Editor for a clan's coat of arms. It has five parts: pattern, two colours, emblem, and the emblem's colour. Locked choices can be
/// previewed, but not saved.
/// </summary>
public sealed class ClanShieldGenerator : Component
{
    const double BrushSeconds = .35;
    const float ShieldWidth = 200;
    const int Patterns = 6, Emblems = 24, PotsInRow = 12, PotWidth = 60;

    /// <summary>
    /// A part of the coat of arms. Its choices are numbers from "First" to "Count" - 1, stored in the format "Digits"; "Unlock" lists how
    /// many stars a clan needs for each.
    /// </summary>
    sealed record Part(int First, int Count, string Digits, int[] Unlock, Func<ClanShield, string> Get, Action<ClanShield, string> Set);

    static readonly Dictionary<string, Part> parts = new()
    {
        ["COLOR1"] = new(1, ClanShield.patternColors.Length, "00", ClanShield.patternColorUnlock,
            shield => shield.color1, (shield, code) => shield.color1 = code),
        ["COLOR2"] = new(1, ClanShield.patternColors.Length, "00", ClanShield.patternColorUnlock,
            shield => shield.color2, (shield, code) => shield.color2 = code),
        ["ICON"] = new(1, Emblems, "000", ClanShield.iconUnlock,
            shield => shield.icon, (shield, code) => shield.icon = code),
        ["ICON_COLOR"] = new(1, ClanShield.iconColors.Length, "00", ClanShield.iconColorUnlock,
            shield => shield.iconColor, (shield, code) => shield.iconColor = code),
        ["PATTERN"] = new(0, Patterns, "00", ClanShield.patternUnlock,
            shield => shield.pattern, (shield, code) => shield.pattern = code),
    };

    public ClanShield shield = null!;
    ClanShield dry = null!;
    Element wet = null!, pots = null!, requirement = null!, notEnough = null!, okIcon = null!, price = null!;
    Element patternAlert = null!, color1Alert = null!, color2Alert = null!, iconAlert = null!, iconColorAlert = null!;
    VexlToggleGroup C_S_GENERATOR_STATE = null!;

    /// <summary>Button that leads to the next step of the form. It is disabled while a locked choice is selected.</summary>
    public Button? nextBtn;

    /// <summary>Part that the player is editing: "PATTERN", "COLOR1", "COLOR2", "ICON" or "ICON_COLOR".</summary>
    public string state = "";

    public bool patternEnabled = true, color1Enabled = true, color2Enabled = true, iconEnabled = true, iconColorEnabled = true;

    /// <summary>Called after every change, with the code of the new coat of arms.</summary>
    public Action<string>? Changed;

    static JsonValue Clan => ClanV2Helper.myClanData;
    static int Stars => CoopUtil.GetClanLevel(Clan["gold_best"].Int);

    protected override void Created()
    {
        C_S_GENERATOR_STATE.Draw(C_S_GENERATOR_STATE.allChildren[0]);
        state = "PATTERN";
    }

    protected override void Frame()
    {
        patternAlert.SetActive(!patternEnabled);
        color1Alert.SetActive(!color1Enabled);
        color2Alert.SetActive(!color2Enabled);
        iconAlert.SetActive(!iconEnabled);
        iconColorAlert.SetActive(!iconColorEnabled);
        var isUnlocked = patternEnabled && color1Enabled && color2Enabled && iconEnabled && iconColorEnabled;
        if (nextBtn is not null) nextBtn.Enabled = isUnlocked && !CoopUtil.IsLocked;
        DrawGold(notEnough, "shield_gen_act", Clan["gold_best"].Int);
    }

    static void DrawGold(Element line, string key, int gold)
    {
        var amount = $"<size=140><b>{CoopUtil.FormatNumbers(gold)}</b></size>";
        line.SetText("Text1", Lang.Get(key).With("#c", amount));
    }

    /// <summary>Checks for every part whether its current choice is unlocked. Afterwards, the pattern is selected for editing.</summary>
    public void Init()
    {
        foreach (var part in parts.Keys) // the last one, the pattern, stays selected
        {
            Draw(part);
            OnLeftRightClick("");
        }
    }

    public void Draw(string part)
    {
        if (parts.ContainsKey(part)) state = part;
    }

    void OnToggleMenuClick(string tab)
    {
        Draw(tab);
        C_S_GENERATOR_STATE.Draw(C_S_GENERATOR_STATE.allChildren.First(one => one.Name == state));
        OnLeftRightClick("");
    }

    /// <summary>Selects the previous ("LEFT") or next ("RIGHT") choice for the current part. Any other id only redraws the part.</summary>
    public void OnLeftRightClick(string id)
    {
        var part = parts[state];
        var value = int.Parse(part.Get(shield), CultureInfo.InvariantCulture);
        if (id == "RIGHT") value++;
        if (id == "LEFT") value--;
        if (value >= part.Count) value = part.First;
        else if (value < part.First) value = part.Count - 1;
        Choose(value);
    }

    void Choose(int value)
    {
        var part = parts[state];
        var stars = part.Unlock[value];
        var isFree = Stars >= stars;
        switch (state)
        {
            case "PATTERN": patternEnabled = isFree; break;
            case "COLOR1": color1Enabled = isFree; break;
            case "COLOR2": color2Enabled = isFree; break;
            case "ICON": iconEnabled = isFree; break;
            case "ICON_COLOR": iconColorEnabled = isFree; break;
        }
        DrawGold(requirement, "shield_gen_req", CoopUtil.clanLevels[stars]);
        price.SetActive(!isFree);
        okIcon.SetActive(isFree);

        var before = shield.id;
        part.Set(shield, value.ToString(part.Digits, CultureInfo.InvariantCulture));
        shield.DrawGenerator(shield.color1 + shield.color2 + shield.pattern + shield.icon + shield.iconColor + shield.frameId);
        if (before != shield.id) Brush(before);
        DrawPots(part, value);
        Changed?.Invoke(shield.id);
    }

    void Brush(string before)
    {
        dry.DrawGenerator(before);
        dry.DrawFrame(shield.fid);
        World.Tweens.Stop("brush");
        World.Tweens.Number(wet, 0, ShieldWidth, BrushSeconds, painted => wet.Width = painted).With(Ease.InOutQuad).Id("brush");
    }

    void DrawPots(Part part, int chosen)
    {
        var count = part.Count - part.First;
        pots.Columns = Math.Min(count, PotsInRow);
        pots.Width = pots.Columns * PotWidth;
        pots.Fill("pot", [.. Enumerable.Range(part.First, count)], (pot, value) => DrawPot(part, pot, value, value == chosen));
    }

    void DrawPot(Part part, Element pot, int value, bool isChosen)
    {
        var isColor = state.Contains("COLOR");
        pot.Show("Paint", isColor);
        pot.Show("Stencil", !isColor);
        if (isColor)
        {
            var colors = state == "ICON_COLOR" ? ClanShield.iconColors : ClanShield.patternColors;
            pot.Need<Element>("Paint").Tint = colors[value];
        }
        else DrawStencil(pot.Need<Icon>("Stencil"), value);
        pot.Show("Lid", part.Unlock[value] > Stars);
        MemberRow.OnPress(pot, () => Choose(value));
        pot.Get<Button>()!.Selected = isChosen;
    }

    void DrawStencil(Icon stencil, int value)
    {
        var pattern = value == 0 ? "forbidden" : $"clan/pattern-{value}";
        stencil.IconName = state == "ICON" ? $"clan/icon-{value}" : pattern;
        stencil.Color = value == 0 ? "" : "cream";
    }
}
