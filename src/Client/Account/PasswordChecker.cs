namespace Vexillora.Client.Account;

/// <summary>Base of the checks that run while the player types a name or password. The OK button is enabled only if the text is valid.</summary>
public abstract class Checker : Component
{
    public TextField? target;
    public Button? okBtn;

    /// <summary>The text that was checked last.</summary>
    protected string t = "";

    protected override void Created() => Binding.Fill(this, Node);

    protected override void Frame()
    {
        if (target is null) return;
        t = target.Value;
        var good = Check();
        // Enables the button only after a change, because it may be disabled for other reasons.
        if (okBtn is not null && (good != wasGood || !good)) okBtn.Enabled = good;
        wasGood = good;
    }

    bool? wasGood;

    /// <summary>Checks the text, and returns whether it meets all rules.</summary>
    protected abstract bool Check();

    /// <summary>Shows a tick or a cross for one rule, or neither while the field is empty. Returns whether the rule is met.</summary>
    protected bool Rule(bool kept, Icon tick, Icon cross, Text rule)
    {
        var begun = t != "";
        tick.SetActive(begun && kept);
        cross.SetActive(begun && !kept);
        rule.Color = !begun ? "ink.soft" : kept ? "rule.kept" : "rule.broken";
        return begun && kept;
    }
}

/// <summary>Checks whether a new password is strong enough while the player types.</summary>
public sealed class PasswordChecker : Checker
{
    Text charLimit = null!, lower = null!, upper = null!, number = null!;
    Icon charOK = null!, charNO = null!, numberOK = null!, nuberNO = null!, upperOK = null!, upperNO = null!, lowerOK = null!, lowerNO = null!;

    protected override bool Check() =>
        Rule(t.Length is >= 8 and <= 16, charOK, charNO, charLimit)
        & Rule(t.Any(char.IsDigit), numberOK, nuberNO, number)
        & Rule(t.Any(char.IsUpper), upperOK, upperNO, upper)
        & Rule(t.Any(char.IsLower), lowerOK, lowerNO, lower);
}
