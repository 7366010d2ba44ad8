namespace Vexillora.Client.Home;

/// <summary>
/// Page of the advisor pop-up that offers to restore a lost login streak (days in a row on which the player has logged in) for a card or gold.
/// </summary>
[AdvisorPage("loginstreak_offer_content")]
public sealed class LoginstreakOfferContent : Component
{
    /// <summary>Whether the player can pay for restoring his lost login streak. Set by <see cref="ICanSave"/>.</summary>
    [ResetOn(ResetEvent.Login)] public static bool iCanSave;

    /// <summary>
    /// Image of the character who offers to restore the lost login streak, and kind of the card that the player pays for this, such as "save1". The
    /// kind is empty if he pays with gold.
    /// </summary>
    [ResetOn(ResetEvent.Login)] public static string character = "", saveBooster = "";

    /// <summary>
    /// Price in gold for restoring the lost login streak; 0 if the player pays with a card instead (see <see cref="saveBooster"/>).
    /// </summary>
    [ResetOn(ResetEvent.Login)] public static int gold;

    /// <summary>
    /// The player's data at the time when he last answered this offer. The offer doesn't appear again until the server has sent newer data.
    /// </summary>
    [ResetOn(ResetEvent.Login)] static JsonValue answered = JsonValue.Missing;

    /// <summary>
    /// Group of the card and the buttons, the button that declines the offer, the fire that stands for the login streak, and its smoke.
    /// </summary>
    Element phase1 = null!, no = null!, flame = null!, smoke = null!;
    Button okButton = null!, noButton = null!;
    Card okCard = null!;

    /// <summary>
    /// Returns whether the player can restore his lost login streak (days in a row), and stores how he would pay: with a card of the required kind,
    /// or with gold.
    /// </summary>
    public static bool ICanSave()
    {
        iCanSave = false;
        character = "";
        gold = 0;
        saveBooster = "";
        var me = Main.myData;
        var step = me["loginstreak_steps"].Int;
        if (me["loginstreak_offer"].Int <= 0 || step < 1 || step > Prices.SaveCards.Length) return false;
        var card = "save" + step;
        var price = Prices.SaveCards[step - 1];
        if (me["boosters"][card].Int > 0)
        {
            character = "SAVE_" + step;
            saveBooster = card;
        }
        else if (me["gold"].Long >= price)
        {
            character = "ADVISOR_TALK";
            gold = price;
        }
        else return false;
        iCanSave = true;
        return true;
    }

    /// <summary>Opens the offer if no other window is open and no reward is waiting. Declines it without asking if the player can't pay.</summary>
    public static void OpenOrDecline()
    {
        if (Main.myData["loginstreak_offer"].Int <= 0 || ReferenceEquals(answered, Main.myData)) return;
        if (Main.IsRewardMissingInData) return; // the reward may contain what he needs to pay
        if (!ICanSave()) Answer(0);
        else if (!Main.rewardData.Exists && HomeSceneV2.instance is { CanOpenOffer: true })
        {
            TutorialV2.Show(new TutorialV2DefaultData { id = "loginstreak_offer_content", message = "bla-bla-bla" }, false);
            TutorialV2.SetMessage(GetText("loginstreak_offer_1"), false); // now, because the speech bubble can appear before the page has loaded
        }
    }

    /// <summary>Sends the player's answer to the server: the length of the login streak to restore, or 0 if he declines.</summary>
    static void Answer(int offer)
    {
        answered = Main.myData;
        ConnV2.Send(new SaveLoginstreak { offer = offer });
    }

    protected override void FirstFrame()
    {
        ICanSave();
        Draw1();
    }

    /// <summary>Shows the offer to restore the broken login streak, and the card or gold that it costs.</summary>
    public void Draw1()
    {
        Say(character, "loginstreak_offer_1");
        phase1.SetActive(true);
        if (saveBooster != "") okCard.SetType(saveBooster).SetValue("1");
        else okCard.SetType("gold").SetValue(gold.ToString());
        flame.Scale = .55f;
        flame.ScaleTo(.45f, .7).With(Ease.InOutSine).Loop(-1, swinging: true);
    }

    /// <summary>
    /// Asks the server to restore the login streak, and animates this: the price dissolves, and the fire that stands for the streak flares up.
    /// </summary>
    public void DrawOk()
    {
        ShowAnswer("loginstreak_offer_2", Main.myData["loginstreak_offer"].Int);
        UIVFXDissolve.DissolveOut((Element)okCard.Node, 2, 1, () => TutorialV2.RunAfter(0, () => TutorialV2.Hide(false)));
        no.SetActive(false);
        okButton.Node.SetActive(false);
        flame.ScaleTo(1.35f, .5).With(Ease.OutBack).After(1.2).Then(() => flame.ScaleTo(1, .6));
        Particles.Play(flame, "sparks");
    }

    /// <summary>Declines to restore the login streak. The fire that stands for the streak goes out.</summary>
    public void DrawSkip()
    {
        ShowAnswer("loginstreak_offer_3", 0);
        phase1.SetActive(false);
        flame.FadeTo(0, .6);
        smoke.SetActive(true);
        smoke.Opacity = 0;
        smoke.FadeTo(1, .8).After(.4);
        TutorialV2.RunAfter(3, () => TutorialV2.Hide(false));
    }

    /// <summary>
    /// Sends "offer" to the server (length of the login streak to restore, or 0 to decline), and lets the advisor say the text with the key
    /// "textKey".
    /// </summary>
    void ShowAnswer(string textKey, int offer)
    {
        Say("ADVISOR_TALK", textKey);
        okButton.OnClick(() => { });
        noButton.OnClick(() => { });
        Answer(offer);
    }

    /// <summary>Shows a character of the advisor pop-up with a text. "pose" is the name of his image, such as "ADVISOR_TALK".</summary>
    static void Say(string pose, string textKey)
    {
        TutorialV2.SetCharacter(pose, true);
        TutorialV2.SetMessage(GetText(textKey), true);
    }

    /// <summary>Returns a text in which the length of the lost login streak is filled in.</summary>
    static string GetText(string key) => Lang.Get(key).With("$num", Main.myData["loginstreak_offer"].Text);
}
