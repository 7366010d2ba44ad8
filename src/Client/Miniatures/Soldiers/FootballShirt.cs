namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Takes off the player's football shirt when the football event is over.</summary>
[PersistentComponent]
sealed class FootballShirt : Component
{
    /// <summary>Whether there is no football event at the moment.</summary>
    public static bool IsOver => ConnectionManager.connectionConfigJson["event_vip_skins"].Text != "SOCCERS";

    void OnMyDataChanged(JsonValue player)
    {
        if (IsOver && player["vipskin"].Text.StartsWith("SOCC", StringComparison.Ordinal)) ConnV2.Send(new SelectVipSkinData());
    }
}
