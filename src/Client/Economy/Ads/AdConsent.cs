namespace Vexillora.Client.Economy;

/// <summary>Window that asks the player whether advertisements may be personalised.</summary>
public sealed class AdConsent : Component
{
    Action<bool> answered = _ => { };

    /// <summary>
    /// Opens the window, unless it is already open. It stays open when the screen changes, because it can appear while the game is still loading.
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
