namespace Vexillora.Client.Account;

/// <summary>The page with the terms.</summary>
public static class AccountManagement_Tos
{
    /// <summary>Where the player goes after accepting them.</summary>
    public static string landing = "";
}
