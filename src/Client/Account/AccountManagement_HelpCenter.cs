namespace Vexillora.Client.Account;

/// <summary>Page with three ways to regain access to an account.</summary>
public sealed class AccountManagement_HelpCenter : AccountPage;
