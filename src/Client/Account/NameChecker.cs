namespace Vexillora.Client.Account;

/// <summary>Checks the length of a name while the player types. The server checks the rest.</summary>
public sealed class NameChecker : Checker
{
    Text req1 = null!;
    Icon charOK = null!, charNO = null!;

    protected override bool Check() => Rule(t.Length is >= 5 and <= 15, charOK, charNO, req1);
}
