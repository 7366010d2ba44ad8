namespace Vexillora.Client.Economy;

/// <summary>Asks whether the puppets may remember what somebody likes.</summary>
public sealed class AdConsent : Component
{
    Action<bool> answered = _ => { };

    /// <summary>It stays when the screen changes: it may come up while the game still starts.</summary>
    public static void Ask(Action<bool> answered)
    {
        if (World.Current.IsOpen(nameof(AdConsent))) return;
        var window = GameClient.Layouts.Make(nameof(AdConsent));
        window.Get<AdConsent>()!.answered = answered;
        World.Current.Lasting.Root.Add(window);
    }

    void OnAnswer(string button)
    {
        Node.Destroy();
        answered(button == "YES");
    }
}
