using Vexillora.Server.Players;

namespace Vexillora.Server.Chat;

/// <summary>Ends chat bans when their time is over, and tells the player. A banned player can't write in the public chat room of his language.</summary>
sealed class ChatBans : IMyDataSentHandler, IDisposable
{
    const int Hour = 3600;

    readonly Realm realm;

    /// <summary>Timer that fires whenever a chat ban expires.</summary>
    readonly Alarm alarm;

    public ChatBans(Realm realm)
    {
        this.realm = realm;
        alarm = new Alarm(realm, LiftAll);
    }

    public void OnMyDataSent(Player player)
    {
        if (!player.Has(PlayerFlags.ChatBanned) || player.ChatBanUntil == 0) return;
        if (player.ChatBanUntil <= realm.Calendar.Now) Lift(player);
        else SetAlarm();
    }

    void Lift(Player player)
    {
        player.Set(PlayerFlags.ChatBanned, false);
        player.ChatBanUntil = 0;
        realm.Players.Save(player);
        realm.RollOverAndSendMyData(player);
    }

    IEnumerable<Player> BannedOnline => realm.Online.Select(session => session.Player!).Where(player => player.Has(PlayerFlags.ChatBanned) && player.ChatBanUntil > 0);

    void LiftAll()
    {
        foreach (var player in BannedOnline.Where(player => player.ChatBanUntil <= realm.Calendar.Now).ToArray()) Lift(player);
        SetAlarm();
    }

    void SetAlarm() => alarm.Set(BannedOnline.Select(player => (long?)player.ChatBanUntil).Min());

    /// <summary>Bans an example player, whom tests use, from the public chat for an hour.</summary>
    [Example("banned")]
    public void BannedForAnHour(Player player)
    {
        player.Set(PlayerFlags.ChatBanned, true);
        player.ChatBanUntil = realm.Calendar.Now + Hour;
    }

    /// <summary>Bans an example player, whom tests use, from the public chat for ever.</summary>
    [Example("banned for good")]
    public static void BannedForGood(Player player) => player.Set(PlayerFlags.ChatBanned, true);

    public void Dispose() => alarm.Dispose();
}
