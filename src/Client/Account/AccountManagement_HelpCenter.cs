namespace Vexillora.Client.Account;

/// <summary>Three ways back into an account that can't be entered.</summary>
public sealed class AccountManagement_HelpCenter : AccountPage;
