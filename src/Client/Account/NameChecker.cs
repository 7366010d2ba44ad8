namespace Vexillora.Client.Account;

/// <summary>Checks the length of a new name while the player types it. The server checks all other rules.</summary>
public sealed class NameChecker : Checker
{
    Text req1 = null!;
    Icon charOK = null!, charNO = null!;

    protected override bool Check() => ShowRule(t.Length is >= 5 and <= 15, charOK, charNO, req1);
}
