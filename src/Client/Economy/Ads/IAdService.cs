namespace Vexillora.Client.Economy;

/// <summary>Loads advertisements from an advertising network. All callbacks run on the main thread; an empty error text means success.</summary>
public interface IAdService
{
    /// <summary>
    /// Asks the player whether advertisements may be personalised, unless he has already answered. "done" receives an error text, which is empty for
    /// success.
    /// </summary>
    void AskConsent(Action<string> done);

    /// <summary>
    /// Lets the player change his answer to the question whether advertisements may be personalised. "done" receives an error text, which is empty
    /// for success.
    /// </summary>
    void ShowPrivacyOptions(Action<string> done);

    /// <summary>
    /// Initialises the service. The callback receives an error text for each advertising network; it is empty for networks that are ready.
    /// </summary>
    void Start(Action<IReadOnlyDictionary<string, string>> done);

    /// <summary>
    /// Loads a rewarded video, or an advertisement for the end of a match if "isRewarded" is false. The callback receives it, or null and an error
    /// text.
    /// </summary>
    void Load(bool isRewarded, Action<IAd?, string> done);
}

/// <summary>A loaded advertisement, which can be shown only once.</summary>
public interface IAd
{
    /// <summary>Whether the advertisement is ready and wasn't shown yet.</summary>
    bool CanShow { get; }
    void Show(AdEvents events);
    void Destroy();
}

/// <summary>Callbacks for an advertisement. <c>Earned</c> is called when the player has watched a rewarded video to its end.</summary>
public sealed record AdEvents(Action Opened, Action Closed, Action<string> FailedToOpen, Action Earned);
