namespace Vexillora.Client.Economy;

/// <summary>Brings advertisements. All its answers come on the main thread; an empty word says that nothing went wrong.</summary>
public interface IAdService
{
    /// <summary>Asks the player whether he agrees, unless he has answered before.</summary>
    void AskConsent(Action<string> done);

    /// <summary>Lets him change his answer.</summary>
    void ShowPrivacyOptions(Action<string> done);

    /// <summary>Gets ready. The answer names each adapter, and why it isn't.</summary>
    void Start(Action<IReadOnlyDictionary<string, string>> done);

    void Load(bool isRewarded, Action<IAd?, string> done);
}

/// <summary>One advertisement that can be shown once.</summary>
public interface IAd
{
    bool CanShow { get; }
    void Show(AdEvents events);
    void Destroy();
}

/// <summary>What an advertisement tells while it is shown.</summary>
public sealed record AdEvents(Action Opened, Action Closed, Action<string> FailedToOpen, Action Earned);
