namespace Vexillora.Client.Adviser;

/// <summary>Extends <see cref="Main"/> with a method that invites guests to register. Registered players belong to the Wolf Order.</summary>
public static class WolforderAlert
{
    extension(Main)
    {
        /// <summary>Opens the advisor pop-up that tells guests what they gain by registering.</summary>
        public static void DrawWolforderAlertWindow() =>
            TutorialV2.Show(new TutorialV2DefaultData { id = "wolforder_alert", message = Lang.Get("wolforder_alert_1"), character = "ADVISOR_TALK" }, false);
    }
}
