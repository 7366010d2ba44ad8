namespace Vexillora.Client.Account;

/// <summary>
/// Window that asks for confirmation before an account is deleted. It marks the flags of the languages in which the player has a soldier (character),
/// because he would lose them.
/// </summary>
public sealed class AccountDeleteAlertPrefab : Component
{
    Element flags = null!;
    /// <summary>Name of the method that the OK button calls on all active components.</summary>
    string brId = "";

    /// <summary>Creates the window over the current screen, hidden at first.</summary>
    public static AccountDeleteAlertPrefab Make()
    {
        var panel = GameClient.Layouts.Make(nameof(AccountDeleteAlertPrefab));
        panel.SetActive(false);
        return World.Current.ActiveScene.Root.Add(panel).Get<AccountDeleteAlertPrefab>()!;
    }

    /// <summary>Shows the window. OK calls the method named "broadcastId" on all active components.</summary>
    public void Draw(string broadcastId)
    {
        brId = broadcastId;
        foreach (var text in Node.GetAll<Text>()) text.Retranslate();
        var played = AccountManagement_helper.myAccountSoldiersData["users"].Select(user => Lang.GetLangIdString(user["langid"].Int)).ToHashSet();
        Node.SetActive(true);
        flags.Fill("soldier", Lang.langIds[1..], (slot, id) =>
        {
            slot.Name = id;
            slot.Show("Highlite", played.Contains(id));
            slot.Show("Skull", played.Contains(id));
            slot.Need<Flags>("Flags").Draw2(id, played.Contains(id));
        });
    }

    void OnOk()
    {
        Node.SetActive(false);
        Main.BroadcastToAll(brId);
    }

    void OnClose() => Node.SetActive(false);
}
