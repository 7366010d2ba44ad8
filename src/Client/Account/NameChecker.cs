namespace Vexillora.Client.Account;

/// <summary>Tells while the player types whether a name has a good length; the server looks at the rest.</summary>
public sealed class NameChecker : Checker
{
    Text req1 = null!;
    Icon charOK = null!, charNO = null!;

    protected override bool Check() => Rule(t.Length is >= 5 and <= 15, charOK, charNO, req1);
}
