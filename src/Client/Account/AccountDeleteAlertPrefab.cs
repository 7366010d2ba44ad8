namespace Vexillora.Client.Account;

/// <summary>The last question before an account is deleted: a skull marks each soldier that would go.</summary>
public sealed class AccountDeleteAlertPrefab : Component
{
    Element flags = null!;
    string brId = "";

    /// <summary>Made hidden, over the present screen.</summary>
    public static AccountDeleteAlertPrefab Make()
    {
        var panel = GameClient.Layouts.Make(nameof(AccountDeleteAlertPrefab));
        panel.SetActive(false);
        return World.Current.ActiveScene.Root.Add(panel).Get<AccountDeleteAlertPrefab>()!;
    }

    /// <summary>Asks; OK sends the broadcast.</summary>
    public void Draw(string broadcastId)
    {
        brId = broadcastId;
        foreach (var text in Node.GetAll<Text>()) text.Retranslate();
        var played = AccountManagement_helper.myAccountSoldiersData["users"].Select(user => Lang.GetLangIdString(user["langid"].Int)).ToHashSet();
        Node.SetActive(true);
        flags.Fill("soldier", Lang.langIds[1..], (place, id) =>
        {
            place.Name = id;
            place.Show("Highlite", played.Contains(id));
            place.Show("Skull", played.Contains(id));
            place.Need<Flags>("Flags").Draw2(id, played.Contains(id));
        });
    }

    void OnOk()
    {
        Node.SetActive(false);
        Main.BroadcastToAll(brId);
    }

    void OnClose() => Node.SetActive(false);
}
