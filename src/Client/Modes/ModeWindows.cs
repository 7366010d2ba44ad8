namespace Vexillora.Client.Modes;

/// <summary>Opens windows about matches with friends and mass duels over any screen.</summary>
public static class ModeWindows
{
    static Node? invitation;

    extension(Main)
    {
        /// <summary>The latest window with a friend's invitation, even if it is closed; null if there was none.</summary>
        public static Node? actFriendlyGameNotification { get => invitation; set => invitation = value; }

        /// <summary>
        /// Shows a friend's invitation, which "message" contains, for "duration" seconds. It replaces an older one; "callbackId" has no effect.
        /// </summary>
        public static void FriendlyGameNotificationDraw(JsonValue message, string callbackId, double duration)
        {
            invitation?.Destroy();
            Main.OpenWindow("FriendlyGameNotification");
            FriendlyGameNotification.instance?.SetMsg(message, callbackId, duration);
        }

        public static void DrawMassgameCreateAlertWindow() => Main.OpenWindow("MassgameCreateAlertWindow");
    }
}
