using System.Globalization;

namespace Vexillora.Client.Clans;

/// <summary>
/// Editor for a clan's coat of arms, which has five parts: pattern, two colours, emblem, and colour of the emblem. Locked variants can be looked
/// at, but not saved.
/// </summary>
public sealed class ClanShieldGenerator : Component
{
    /// <summary>Seconds in which a new variant is painted over the old one.</summary>
    const double BrushSeconds = .35;

    /// <summary>Width of the coat of arms, in layout units.</summary>
    const float ShieldWidth = 200;

    /// <summary>Maximum number of buttons in a row. Each button selects a design or colour.</summary>
    const int ButtonsInRow = 12;

    /// <summary>Width of a button, in layout units.</summary>
    const int ButtonWidth = 60;

    /// <summary>A part of the coat of arms, such as the emblem, with the range of its variants' numbers.</summary>
    /// <param name="First">Number of the first variant.</param>
    /// <param name="Digits">Format string for storing the variant's number, such as "000" for three digits.</param>
    /// <param name="Unlock">Number of stars that a clan needs for each variant, by the variant's number.</param>
    /// <param name="Get">Reads the stored number from a coat of arms.</param>
    /// <param name="Set">Stores a number in a coat of arms.</param>
    sealed record Part(int First, string Digits, int[] Unlock, Func<ClanShield, string> Get, Action<ClanShield, string> Set);

    static readonly Dictionary<string, Part> parts = new()
    {
        ["COLOR1"] = new(1, "00", ClanShield.patternColorUnlock,
            shield => shield.color1, (shield, code) => shield.color1 = code),
        ["COLOR2"] = new(1, "00", ClanShield.patternColorUnlock,
            shield => shield.color2, (shield, code) => shield.color2 = code),
        ["ICON"] = new(1, "000", ClanShield.iconUnlock,
            shield => shield.icon, (shield, code) => shield.icon = code),
        ["ICON_COLOR"] = new(1, "00", ClanShield.iconColorUnlock,
            shield => shield.iconColor, (shield, code) => shield.iconColor = code),
        ["PATTERN"] = new(0, "00", ClanShield.patternUnlock,
            shield => shield.pattern, (shield, code) => shield.pattern = code),
    };

    public ClanShield shield = null!;
    ClanShield oldShield = null!;
    Element newShieldClip = null!, variantButtons = null!, requirement = null!, notEnough = null!, okIcon = null!, price = null!;
    Element patternAlert = null!, color1Alert = null!, color2Alert = null!, iconAlert = null!, iconColorAlert = null!;
    /// <summary>Buttons that select the part to edit (see <see cref="state"/>).</summary>
    VexlToggleGroup C_S_GENERATOR_STATE = null!;

    /// <summary>Button of the surrounding form that leads to its next step. It is disabled while a locked variant is selected.</summary>
    public Button? nextBtn;

    /// <summary>Part that is being edited: "PATTERN", "COLOR1", "COLOR2", "ICON" or "ICON_COLOR".</summary>
    public string state = "";

    /// <summary>Whether the selected variant of each part is unlocked.</summary>
    public bool patternEnabled = true, color1Enabled = true, color2Enabled = true, iconEnabled = true, iconColorEnabled = true;

    /// <summary>Called after each change with the code of the new coat of arms.</summary>
    public Action<string>? Changed;

    static JsonValue Clan => ClanV2Helper.myClanData;
    /// <summary>Number of the clan's stars, from 0 to 7, for the gold of its best week. More stars unlock more designs and colours.</summary>
    static int Stars => CoopUtil.GetClanLevel(Clan["gold_best"].Int);

    protected override void Created()
    {
        state = "PATTERN";
        DrawTabs();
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

    /// <summary>
    /// Shows a line of the hint about a locked design: the gold that a clan must collect in a week to unlock it, or the clan's best week so far.
    /// </summary>
    /// <param name="key">Text key of the line.</param>
    static void DrawGold(Element line, string key, int gold)
    {
        var amount = $"<size=140><b>{CoopUtil.FormatNumbers(gold)}</b></size>";
        line.SetText("Text1", Lang.Get(key).With("#c", amount));
    }

    /// <summary>
    /// Checks for each part of the coat of arms, such as the emblem, whether its design is unlocked, and marks locked ones. Then selects the pattern
    /// for editing.
    /// </summary>
    public void Init()
    {
        foreach (var part in parts.Keys) // the last one, the pattern, stays selected
        {
            Draw(part);
            OnLeftRightClick("");
        }
        DrawTabs();
    }

    /// <summary>Highlights the button of the part that the player edits.</summary>
    void DrawTabs()
    {
        var tab = C_S_GENERATOR_STATE.allChildren.First(tabButton => tabButton.Name == state);
        if (C_S_GENERATOR_STATE.active != tab) C_S_GENERATOR_STATE.Draw(tab);
    }

    /// <summary>
    /// Selects the part of the coat of arms that the player edits, such as "ICON" (the emblem). In spite of the name, nothing is drawn until
    /// <see cref="OnLeftRightClick"/> is called.
    /// </summary>
    public void Draw(string part)
    {
        if (parts.ContainsKey(part)) state = part;
    }

    void OnToggleMenuClick(string tab)
    {
        Draw(tab);
        DrawTabs();
        OnLeftRightClick("");
    }

    /// <summary>Selects the previous ("LEFT") or next ("RIGHT") variant of the current part. Any other id only redraws it.</summary>
    public void OnLeftRightClick(string id)
    {
        var part = parts[state];
        var value = int.Parse(part.Get(shield), CultureInfo.InvariantCulture);
        if (id == "RIGHT") value++;
        if (id == "LEFT") value--;
        if (value >= part.Unlock.Length) value = part.First;
        else if (value < part.First) value = part.Unlock.Length - 1;
        SelectVariant(value);
    }

    void SelectVariant(int value)
    {
        var part = parts[state];
        var stars = part.Unlock[value];
        var isUnlocked = Stars >= stars;
        switch (state)
        {
            case "PATTERN": patternEnabled = isUnlocked; break;
            case "COLOR1": color1Enabled = isUnlocked; break;
            case "COLOR2": color2Enabled = isUnlocked; break;
            case "ICON": iconEnabled = isUnlocked; break;
            case "ICON_COLOR": iconColorEnabled = isUnlocked; break;
        }
        DrawGold(requirement, "shield_gen_req", CoopUtil.clanLevels[stars]);
        price.SetActive(!isUnlocked);
        okIcon.SetActive(isUnlocked);

        var previousShield = shield.id;
        part.Set(shield, value.ToString(part.Digits, CultureInfo.InvariantCulture));
        shield.DrawGenerator(shield.color1 + shield.color2 + shield.pattern + shield.icon + shield.iconColor + shield.frameId);
        if (previousShield != shield.id) AnimateChange(previousShield);
        DrawVariants(part, value);
        Changed?.Invoke(shield.id);
    }

    /// <summary>Paints the changed coat of arms over the previous one, from left to right.</summary>
    void AnimateChange(string previousShield)
    {
        oldShield.DrawGenerator(previousShield);
        oldShield.DrawFrame(shield.fid);
        World.Tweens.Stop("brush");
        World.Tweens.Number(newShieldClip, 0, ShieldWidth, BrushSeconds, width => newShieldClip.Width = width).With(Ease.InOutQuad).Id("brush");
    }

    void DrawVariants(Part part, int selected)
    {
        var count = part.Unlock.Length - part.First;
        variantButtons.Columns = Math.Min(count, ButtonsInRow);
        variantButtons.Width = variantButtons.Columns * ButtonWidth;
        variantButtons.Fill("variant", [.. Enumerable.Range(part.First, count)], (button, value) => DrawVariant(part, button, value, value == selected));
    }

    void DrawVariant(Part part, Element button, int value, bool isSelected)
    {
        var isColor = state.Contains("COLOR");
        button.Show("Paint", isColor);
        button.Show("Stencil", !isColor);
        if (isColor)
        {
            var colors = state == "ICON_COLOR" ? ClanShield.iconColors : ClanShield.patternColors;
            button.Need<Element>("Paint").Tint = colors[value];
        }
        else DrawStencil(button.Need<Icon>("Stencil"), value);
        button.Show("Lid", part.Unlock[value] > Stars);
        MemberRow.OnPress(button, () => SelectVariant(value));
        button.Get<Button>()!.Selected = isSelected;
    }

    /// <summary>Shows a pattern or an emblem on a button. "value" is its number; 0 stands for none.</summary>
    void DrawStencil(Icon stencil, int value)
    {
        var pattern = value == 0 ? "forbidden" : $"clan/pattern-{value}";
        stencil.IconName = state == "ICON" ? $"clan/icon-{value}" : pattern;
        stencil.Color = value == 0 ? "" : "cream";
    }
}
