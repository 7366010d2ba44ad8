namespace Vexillora.Client.Economy;

/// <summary>
/// Built-in advertisements: short puppet plays that need no advertising network. For tests, the setting "ad_trial" of the server's
/// configuration makes them "slow" to load, "fail" to load, "unready" at the start, or "unshowable".
/// </summary>
sealed class PuppetAds : IAdService
{
    const string Answer = "ad_consent";

    static string TestMode => ConnectionManager.connectionConfigJson["ad_trial"].Text;

    public void AskConsent(Action<string> done)
    {
        if (Storage.Settings.Has(Answer)) done("");
        else ShowPrivacyOptions(done);
    }

    /// <summary>Asks whether advertisements may be personalised and stores the answer. Advertisements are shown after either answer.</summary>
    public void ShowPrivacyOptions(Action<string> done) => AdConsent.Ask(agrees =>
    {
        Storage.Settings.Set(Answer, agrees ? "yes" : "no");
        Storage.Settings.Flush();
        done("");
    });

    public void Start(Action<IReadOnlyDictionary<string, string>> done) =>
        After(.2, () => done(new Dictionary<string, string> { ["puppets"] = TestMode == "unready" ? "the puppets are asleep" : "" }));

    public void Load(bool isRewarded, Action<IAd?, string> done) => After(TestMode == "slow" ? 12 : 1 + 2 * Random.Shared.NextDouble(), () =>
    {
        if (TestMode == "fail") done(null, "the wagon is stuck in the mud");
        else done(new PuppetAd(isRewarded), "");
    });

    static void After(double seconds, Action act) => World.Current.Tweens.Start(Main.instance.Node, new Sequence().Wait(seconds).Call(act));

    sealed class PuppetAd(bool isRewarded) : IAd
    {
        bool isOver;

        public bool CanShow => !isOver;

        public void Show(AdEvents events)
        {
            isOver = true;
            if (TestMode == "unshowable") events.FailedToOpen("the curtain is stuck");
            else AdTheatre.Open(isRewarded, events);
        }

        public void Destroy() => isOver = true;
    }
}
