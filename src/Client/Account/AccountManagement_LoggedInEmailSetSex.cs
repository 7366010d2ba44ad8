namespace Vexillora.Client.Account;

/// <summary>The page on which the player chooses a man or a woman.</summary>
public static class AccountManagement_LoggedInEmailSetSex
{
    public static string process = "";
}
