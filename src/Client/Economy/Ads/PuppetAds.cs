namespace Vexillora.Client.Economy;

/// <summary>Built-in advertisements that need no advertising network: short puppet plays.</summary>
sealed class PuppetAds : IAdService
{
    /// <summary>Name of the setting that stores whether the player agrees to personalised advertisements. The built-in ones ignore it.</summary>
    const string Answer = "ad_consent";

    /// <summary>
    /// Problem that the server's configuration simulates for tests: "unready" (initialisation fails), "slow" or "fail" (loading takes long or fails),
    /// or "unshowable" (showing fails). Empty for none.
    /// </summary>
    static string TestMode => ConnectionManager.connectionConfigJson["ad_trial"].Text;

    /// <summary>
    /// Asks the player whether advertisements may be personalised, unless he has already answered. "done" receives an error text, which is always
    /// empty.
    /// </summary>
    public void AskConsent(Action<string> done)
    {
        if (Storage.Settings.Has(Answer)) done("");
        else ShowPrivacyOptions(done);
    }

    /// <summary>
    /// Asks the player whether advertisements may be personalised, and stores his answer. "done" receives an error text, which is always empty.
    /// </summary>
    public void ShowPrivacyOptions(Action<string> done) => AdConsent.Ask(agrees =>
    {
        Storage.Settings.Set(Answer, agrees ? "yes" : "no");
        Storage.Settings.Flush();
        done("");
    });

    /// <summary>
    /// Initialises the built-in advertisements. "done" receives the entry "puppets" with an error text, which is empty for success.
    /// </summary>
    public void Start(Action<IReadOnlyDictionary<string, string>> done) =>
        After(.2, () => done(new Dictionary<string, string> { ["puppets"] = TestMode == "unready" ? "test mode: the service isn't ready" : "" }));

    public void Load(bool isRewarded, Action<IAd?, string> done) => After(TestMode == "slow" ? 12 : 1 + 2 * Random.Shared.NextDouble(), () =>
    {
        if (TestMode == "fail") done(null, "test mode: loading fails");
        else done(new PuppetAd(isRewarded), "");
    });

    static void After(double seconds, Action act) => World.Current.Tweens.Start(Main.instance.Node, new Sequence().Wait(seconds).Call(act));

    /// <summary>An advertisement that shows a short puppet play.</summary>
    sealed class PuppetAd(bool isRewarded) : IAd
    {
        bool isOver;

        public bool CanShow => !isOver;

        public void Show(AdEvents events)
        {
            isOver = true;
            if (TestMode == "unshowable") events.FailedToOpen("test mode: showing fails");
            else AdTheatre.Open(isRewarded, events);
        }

        public void Destroy() => isOver = true;
    }
}
