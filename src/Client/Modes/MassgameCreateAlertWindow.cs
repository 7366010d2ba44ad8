namespace Vexillora.Client.Modes;

/// <summary>
/// Window that tells what registered players, paying players and streamers can change in a mass duel (two large teams), and leads to its
/// creation.
/// </summary>
public sealed class MassgameCreateAlertWindow : Component
{
    /// <summary>Parts of the window, which compares the rights of registered players, paying players and streamers in three columns.</summary>
    Element
        mainPanel = null!, // the three columns
        streamerInfoPanel = null!, // explains how to become a streamer (who plays for an audience)
        wolfPanel = null!, // frame around the column for registered players, if the player is one of them
        dragonPanel = null!, // the same for paying players
        streamerPanel = null!; // the same for streamers
    /// <summary>
    /// Buttons for registered players, paying players and streamers. Each opens the creation of a mass duel, or tells how to join that group.
    /// </summary>
    Element wolfBtn = null!, dragonBtn = null!, streamerBtn = null!;
    /// <summary>Texts below the three columns, such as "for registered players", and text on how to become a streamer.</summary>
    Text limit_wolf = null!, limit_dragon = null!, limit_streamer = null!, streamerInfoText = null!;
    /// <summary>
    /// Kind of the player's account: "loggedout", "fox" (guest), "wolf", "bear" or "lion" (registered, by level), or "dragon" (paying player).
    /// </summary>
    string accountRank = "";

    protected override void Created()
    {
        SwithView("MAIN");
        for (var number = 1; number <= 3; number++) Node.SetText($"title{number}", Lang.Get($"mass_alert_title{number}"));
        for (var number = 1; number <= 7; number++) Node.SetText($"line{number}", Lang.Get($"mass_alert_line{number}"));
        limit_wolf.SetKey("mass_alert_limit_wolf");
        limit_dragon.SetKey("mass_alert_limit_dragon");
        limit_streamer.SetKey("mass_alert_limit_streamer");
        streamerInfoText.SetKey("mass_alert_streamer_info");

        accountRank = AccountManagement_helper.GetMyAccountRank();
        var mine = OwnPanel();
        foreach (var panel in (Element[])[wolfPanel, dragonPanel, streamerPanel]) panel.SetActive(panel == mine);
        SetEnabled(wolfBtn, mine == wolfPanel);
        SetEnabled(dragonBtn, mine == wolfPanel || mine == dragonPanel);
        SetEnabled(streamerBtn, mine is not null);
    }

    /// <summary>Returns the frame that marks the player's own group: registered players, paying players or streamers. Null for guests.</summary>
    Element? OwnPanel()
    {
        if (Main.streamer) return streamerPanel;
        if (accountRank == "dragon") return dragonPanel;
        return accountRank is "lion" or "bear" or "wolf" ? wolfPanel : null;
    }

    static void SetEnabled(Element button, bool isOpen) => button.Get<Button>()!.Enabled = isOpen;

    /// <summary>
    /// Shows the main panel if "view" is "MAIN", otherwise the panel that tells how to become a streamer (who plays for an audience).
    /// </summary>
    void SwithView(string view)
    {
        mainPanel.SetActive(view == "MAIN");
        streamerInfoPanel.SetActive(view != "MAIN");
    }

    void Close() => OnClick("CLOSE");

    public void OnClick(string id)
    {
        switch (id)
        {
            case "CLOSE": Node.Destroy(); break;
            case "BACK": SwithView("MAIN"); break;
            case "WOLF":
            case "DRAGON" when accountRank == "dragon":
            case "STREAMER" when Main.streamer:
                Main.ChangeScene("MassGameCreateScene");
                break;
            case "DRAGON":
                ProfileV2_my.startPage = 1;
                Main.ChangeScene("ProfileV2_my");
                break;
            case "STREAMER": SwithView("STREAMER_INFO"); break;
        }
    }
}
