namespace Vexillora.Client.Modes;

/// <summary>Windows about games with friends and with many, which open over any screen.</summary>
public static class ModeWindows
{
    static Node? invitation;

    extension(Main)
    {
        /// <summary>The invitation on show, if there is one.</summary>
        public static Node? actFriendlyGameNotification { get => invitation; set => invitation = value; }

        /// <summary>A friend's invitation lies over the present screen for so many seconds; a new one takes its place.</summary>
        public static void FriendlyGameNotificationDraw(JsonValue message, string callbackId, double duration)
        {
            invitation?.Destroy();
            Main.OpenWindow("FriendlyGameNotification");
            FriendlyGameNotification.instance?.SetMsg(message, callbackId, duration);
        }

        public static void DrawMassgameCreateAlertWindow() => Main.OpenWindow("MassgameCreateAlertWindow");
    }
}
