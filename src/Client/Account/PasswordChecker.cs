namespace Vexillora.Client.Account;

/// <summary>
/// Base class of checks that run while the player types a new name or password. The OK button is enabled only while the text is valid.
/// </summary>
public abstract class Checker : Component
{
    /// <summary>Field in which the player types the new name or password.</summary>
    public TextField? target;
    public Button? okBtn;

    /// <summary>The text that was checked last.</summary>
    protected string t = "";

    protected override void Created() => Binding.Fill(this, Node);

    protected override void Frame()
    {
        if (target is null) return;
        t = target.Value;
        var isValid = Check();
        // Enables the button only after a change, because it may be disabled for other reasons.
        if (okBtn is not null && (isValid != wasValid || !isValid)) okBtn.Enabled = isValid;
        wasValid = isValid;
    }

    bool? wasValid;

    /// <summary>Returns whether the typed text is a valid name or password, and shows the player which rules it meets.</summary>
    protected abstract bool Check();

    /// <summary>
    /// Shows whether the text meets one rule, with a tick or a cross; neither while the field is empty. Returns true if the rule is met.
    /// </summary>
    protected bool ShowRule(bool isMet, Icon tick, Icon cross, Text rule)
    {
        var hasText = t != "";
        tick.SetActive(hasText && isMet);
        cross.SetActive(hasText && !isMet);
        rule.Color = !hasText ? "ink.soft" : isMet ? "rule.kept" : "rule.broken";
        return hasText && isMet;
    }
}

/// <summary>Checks whether a new password is strong enough, and shows which rules it meets, while the player types it.</summary>
public sealed class PasswordChecker : Checker
{
    Text charLimit = null!, lower = null!, upper = null!, number = null!;
    Icon charOK = null!, charNO = null!, numberOK = null!, nuberNO = null!, upperOK = null!, upperNO = null!, lowerOK = null!, lowerNO = null!;

    protected override bool Check() =>
        ShowRule(t.Length is >= 8 and <= 16, charOK, charNO, charLimit)
        & ShowRule(t.Any(char.IsDigit), numberOK, nuberNO, number)
        & ShowRule(t.Any(char.IsUpper), upperOK, upperNO, upper)
        & ShowRule(t.Any(char.IsLower), lowerOK, lowerNO, lower);
}
