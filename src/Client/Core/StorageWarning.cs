namespace Vexillora.Client.Core;

/// <summary>
/// Tells the player when the client, or the server on his own computer, can no longer save data, and when it can again. Waits until no other message is
/// open.
/// </summary>
[PersistentComponent]
public sealed class StorageWarning : Component
{
    /// <summary>Seconds between two checks whether data can be saved.</summary>
    const float CheckInterval = 5;

    /// <summary>Whether data could be saved at the last check.</summary>
    bool wasStoring = true;
    /// <summary>What the player was told last: true if data can be saved, false if not.</summary>
    bool reportedStoring = true;

    protected override void FirstFrame() => CallLater(nameof(CheckStorage), CheckInterval);

    static bool IsBusy => Main.clientState != "CLIENT_READY" || !Main.CanShowNotice || Main.NextScene is "WaitingScene" or Main.IslandsScene;

    /// <summary>Tells the player if data can no longer be saved, or if they can be saved again.</summary>
    public void CheckStorage()
    {
        CallLater(nameof(CheckStorage), CheckInterval);
        var before = wasStoring;
        var isStoring = GameClient.Options.CanSave() && Storage.CanSave;
        wasStoring = isStoring;
        // A problem that has ended by the next check isn't reported.
        if (isStoring == reportedStoring || isStoring != before || IsBusy) return;
        reportedStoring = isStoring;
        Main.AlertDraw("", Lang.Get(isStoring ? "data_stored_again" : "data_not_stored"), true, false, "");
    }
}
