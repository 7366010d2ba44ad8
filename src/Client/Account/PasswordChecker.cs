namespace Vexillora.Client.Account;

/// <summary>What the live checks of names and passwords have in common: the field they read, and the button they guard.</summary>
public abstract class Checker : Component
{
    public TextField? target;
    public Button? okBtn;

    /// <summary>The text read last.</summary>
    protected string t = "";

    protected override void Created() => Binding.Fill(this, Node);

    protected override void Frame()
    {
        if (target is null) return;
        t = target.Value;
        var good = Check();
        // Only a change counts: the button may be locked for other reasons.
        if (okBtn is not null && (good != wasGood || !good)) okBtn.Usable = good;
        wasGood = good;
    }

    bool? wasGood;

    /// <summary>Whether the text keeps all rules.</summary>
    protected abstract bool Check();

    /// <summary>Nothing is wrong before the first letter.</summary>
    protected bool Rule(bool kept, Icon tick, Icon cross, Text rule)
    {
        var begun = t != "";
        tick.SetActive(begun && kept);
        cross.SetActive(begun && !kept);
        rule.Color = !begun ? "ink.soft" : kept ? "rule.kept" : "rule.broken";
        return begun && kept;
    }
}

/// <summary>Tells while the player types whether a new password is strong enough.</summary>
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
