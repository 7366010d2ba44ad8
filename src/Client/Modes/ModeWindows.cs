namespace Vexillora.Client.Modes;

/// <summary>Opens windows about matches with friends and mass duels over any screen.</summary>
public static class ModeWindows
{
    static Node? invitation;

    extension(Main)
    {
        /// <summary>The window with a friend's invitation; null if there is none.</summary>
        public static Node? actFriendlyGameNotification { get => invitation; set => invitation = value; }

        /// <summary>Shows the friend's invitation in "message" for "duration" seconds. It replaces an older one.</summary>
        public static void FriendlyGameNotificationDraw(JsonValue message, string callbackId, double duration)
        {
            invitation?.Destroy();
            Main.OpenWindow("FriendlyGameNotification");
            FriendlyGameNotification.instance?.SetMsg(message, callbackId, duration);
        }

        public static void DrawMassgameCreateAlertWindow() => Main.OpenWindow("MassgameCreateAlertWindow");
    }
}
