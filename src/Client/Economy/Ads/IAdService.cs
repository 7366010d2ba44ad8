namespace Vexillora.Client.Economy;

/// <summary>Loads advertisements from a provider. Callbacks run on the main thread; an empty error text means success.</summary>
public interface IAdService
{
    /// <summary>Asks the player whether advertisements may be personalised, unless he has answered before.</summary>
    void AskConsent(Action<string> done);

    /// <summary>Lets the player change his answer about personalised advertisements.</summary>
    void ShowPrivacyOptions(Action<string> done);

    /// <summary>Initialises the service. The callback receives an error text for each advertising network, which is empty if the network is ready.</summary>
    void Start(Action<IReadOnlyDictionary<string, string>> done);

    void Load(bool isRewarded, Action<IAd?, string> done);
}

/// <summary>An advertisement that has been loaded. It can be shown only once.</summary>
public interface IAd
{
    bool CanShow { get; }
    void Show(AdEvents events);
    void Destroy();
}

/// <summary>Callbacks for an advertisement that is being shown. "Earned" means that a rewarded video was watched to its end.</summary>
public sealed record AdEvents(Action Opened, Action Closed, Action<string> FailedToOpen, Action Earned);
