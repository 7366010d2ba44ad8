namespace Vexillora.Client.Account;

/// <summary>Page with the terms of use, which every player has to accept before the first match.</summary>
public sealed class AccountManagement_Tos : AccountPage
{
    const string Account = "AccountManagement";

    /// <summary>Name of the screen that opens after the player has accepted the terms.</summary>
    public static string landing = Account;

    Element backBtn = null!;

    /// <summary>Resets <see cref="landing"/>, the screen that opens after the terms of use, to the account screen.</summary>
    [ResetOn(ResetEvent.ClientEnd)]
    static void ForgetLanding() => landing = "AccountManagement";

    /// <summary>Shows the back button only if the player has already accepted the terms.</summary>
    public override void Draw()
    {
        base.Draw();
        backBtn.SetActive(Storage.Settings.Text("tos") == "ok");
    }

    /// <summary>
    /// Opens the terms of use (1), the privacy policy (2) or the house rules (3) in the browser. Also withdraws the player's earlier consent, so that
    /// he decides again after reading.
    /// </summary>
    void OnClick(int id)
    {
        if (id is < 1 or > 3) return;
        WebAddress.Open(Lang.Get("tos_url_" + id));
        Storage.Settings.Delete("tos");
        Draw();
    }

    void OnOkClick()
    {
        Storage.Settings.Set("tos", "ok");
        Storage.Settings.Flush();
        var scene = landing;
        landing = Account;
        // The login has waited for the player's consent. CheckMydata completes it, and opens the next screen.
        if (Main.clientState == "LOGIN_READY") Main.CheckMydata();
        else Main.ChangeScene(scene);
    }
}

/// <summary>Ensures that the home screen opens after a player has accepted the terms for the first time.</summary>
[PersistentComponent]
sealed class HomeAfterTerms : Component
{
    void OnMyDataChanged()
    {
        if (Storage.Settings.Text("tos") != "ok") AccountManagement_Tos.landing = "HomeScene";
    }
}
