namespace Vexillora.Client.Economy;

/// <summary>Window that asks the player whether advertisements may be personalised.</summary>
public sealed class AdConsent : Component
{
    Action<bool> answered = _ => { };

    /// <summary>
    /// Asks the player whether advertisements may be personalised. The callback receives whether he agrees; it isn't called if the window is already
    /// open.
    /// </summary>
    public static void Ask(Action<bool> answered)
    {
        if (World.Current.IsOpen(nameof(AdConsent))) return;
        var window = GameClient.Layouts.Make(nameof(AdConsent));
        window.Get<AdConsent>()!.answered = answered;
        World.Current.PersistentScene.Root.Add(window);
    }

    void OnAnswer(string button)
    {
        Node.Destroy();
        answered(button == "YES");
    }
}
