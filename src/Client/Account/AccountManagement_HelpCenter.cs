namespace Vexillora.Client.Account;

/// <summary>Page with help for players who can't log in. It leads to three other pages, on which they can regain access to their account.</summary>
public sealed class AccountManagement_HelpCenter : AccountPage;
