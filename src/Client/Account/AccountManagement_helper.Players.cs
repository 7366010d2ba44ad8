namespace Vexillora.Client.Account;

public static partial class AccountManagement_helper
{
    /// <summary>The account's players, one for each language played.</summary>
    public static JsonValue myAccountSoldiersData = JsonValue.Missing;
}
