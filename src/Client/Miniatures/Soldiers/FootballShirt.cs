namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>When the football event is over, its shirt goes back to the server.</summary>
[Lasting]
sealed class FootballShirt : Component
{
    public static bool IsOver => ConnectionManager.connectionConfigJson["event_vip_skins"].Text != "SOCCERS";

    void OnMyDataChanged(JsonValue player)
    {
        if (IsOver && player["vipskin"].Text.StartsWith("SOCC", StringComparison.Ordinal)) ConnV2.Send(new SelectVipSkinData());
    }
}
