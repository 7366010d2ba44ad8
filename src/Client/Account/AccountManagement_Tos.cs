namespace Vexillora.Client.Account;

/// <summary>The terms, which everybody accepts before the first match.</summary>
public sealed class AccountManagement_Tos : AccountPage
{
    const string Account = "AccountManagement";

    /// <summary>Where the player goes after accepting them.</summary>
    public static string landing = Account;

    Element backBtn = null!;

    [Belongs(Of.Run)]
    static void ForgetLanding() => landing = "AccountManagement";

    /// <summary>Who has agreed already can go back as he came.</summary>
    public override void Draw()
    {
        base.Draw();
        backBtn.SetActive(Storage.Settings.Text("tos") == "ok");
    }

    /// <summary>Opens a document in the browser. Whoever looks again is asked again.</summary>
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
        // The start had waited for this; it knows what comes next.
        if (Main.clientState == "LOGIN_READY") Main.CheckMydata();
        else Main.ChangeScene(scene);
    }
}

/// <summary>Whoever has to accept them before the game begins goes home from there.</summary>
[Lasting]
sealed class TermsFirst : Component
{
    void OnMyDataChanged()
    {
        if (Storage.Settings.Text("tos") != "ok") AccountManagement_Tos.landing = "HomeScene";
    }
}
