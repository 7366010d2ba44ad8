namespace Vexillora.Client.Match;

public sealed partial class GameEngineV2Main
{
    public static void OnBoosterDataChanged(JsonValue message) => boosterData = JsonRecord.Read<Booster>(message);
}
