using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>
/// Screen that offers to replace the weakest of the seven matches that count today with a new, better one. Unlike in <see cref="SavePointsScene"/>,
/// the player can't choose the match or how he pays.
/// </summary>
[DeveloperScreen]
public sealed class SeasonOfferScene : Component
{
    Text titleText = null!, scoreText = null!, scoreText2 = null!, priceText = null!, priceAnim = null!;
    Element shieldIcons = null!, boosters = null!, priceObj = null!, Btn = null!, goldPlace = null!;
    Card currentBooster = null!;

    /// <summary>
    /// Large shield-shaped panel for the new match, at the position of the weakest one that counts today. The weakest match itself is on
    /// <see cref="smallShield"/> above.
    /// </summary>
    PointShield badShield { get; set; } = null!;
    PointShield smallShield { get; set; } = null!;

    /// <summary>
    /// Element of the card that pays for replacing the weakest of today's seven counted matches with the new one; null if the player can't do this
    /// any more today.
    /// </summary>
    Element? currentCard;

    /// <summary>Season points of the new match, which can replace the weakest of the seven that count today.</summary>
    int offer;

    /// <summary>
    /// Whether the new match can replace the weakest of today's seven counted ones for free, because of the player's clan or because he is a member
    /// of the Dragon Order (paying players).
    /// </summary>
    bool vipclan;

    /// <summary>Whether the player has accepted the offer to replace the weakest of the seven matches that count today with the new one.</summary>
    bool save;

    static JsonValue Scores => Main.myData["scores"];

    /// <summary>How many of the seven matches that count today the player has replaced with better ones.</summary>
    static int Saves => Scores["daily_season_saves"].Int;

    /// <summary>
    /// Gold that the player pays to replace one of today's seven counted matches with a better one, if he has no card for it. Null if no more matches
    /// can be replaced today.
    /// </summary>
    static int? Price => Config.save_booster_costs.Cast<int?>().ElementAtOrDefault(Saves);

    /// <summary>
    /// Kind of card, from "save1" to "save5", with which the player can pay the next time he replaces one of today's seven counted matches with a
    /// better one.
    /// </summary>
    static string TodaysCard => "save" + (Saves + 1);

    /// <summary>
    /// Number of cards with which the player can pay the next time he replaces one of today's seven counted matches with a better one.
    /// </summary>
    static int Stock => Main.myData["boosters"][TodaysCard].Int;

    protected override void FirstFrame()
    {
        titleText.SetKey("season_point_change");
        DrawGold(Main.myData["gold"].Long);
        DrawShields();
        DrawPaymentCards();
    }

    void DrawGold(long gold) => Node.SetText("GOLD_PANEL_TEXT", CoopUtil.FormatNumbers(gold));

    void DrawShields()
    {
        const float above = 104;
        var games = Scores["daily_season_games"].Int;
        var history = Scores["daily_season_history"];
        var types = Scores["daily_season_gtypes"];
        offer = Scores["daily_season_offer"].Int;
        var weakest = 0;
        for (var game = 1; game < games; game++)
            if (history[game].Int < history[weakest].Int) weakest = game;

        foreach (var (number, place) in shieldIcons.Elements.Index())
        {
            var shield = place.Need<PointShield>("Shield");
            var points = history[number].Int;
            var type = types[number].Int;
            if (number == weakest)
            {
                points = offer > 0 ? offer : PointShield.UnknownPoints;
                type = Scores["daily_season_offer_type"].Int;
            }
            shield.DrawPoints(number < games ? points : PointShield.UnknownPoints, type);
            if (number != weakest) continue;
            badShield = shield;
            smallShield = place.Need<PointShield>("smallShield");
            shield.ShowHighlight();
            smallShield.Node.SetActive(true);
            var old = (Element)smallShield.Node;
            old.Scale = .5f;
            old.ShiftY = -above;
            if (games > 0) smallShield.DrawPoints(history[number].Int, types[number].Int);
            else smallShield.DrawPoints(0, 0);
        }

        var now = Scores["daily_season_points"].Int;
        scoreText.Value = now.ToString(CultureInfo.InvariantCulture);
        scoreText2.Value = (offer < 1 ? now : now + offer - smallShield.points).ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Shows all cards with which the player can pay for replacing the weakest of today's seven counted matches, and marks the one that will be used.
    /// Cards that make it free are used first.
    /// </summary>
    void DrawPaymentCards()
    {
        const double free = 1, cards = 1.4, step = .2, frame = 2.7;
        var hasVip = SavePointsBoosters.HasVipSave;
        var hasClan = SavePointsBoosters.HasClanSave;
        vipclan = hasVip || hasClan;
        DrawFree("vipdragon", hasVip, Main.myData["vip_expire"], free);
        DrawFree("fh_save", hasClan, Main.myData["boosters"]["fh_save"], free + step);
        for (var card = 0; card < Config.save_booster_costs.Length; card++)
        {
            var kind = "save" + (card + 1);
            DrawPaymentCard(kind, Main.myData["boosters"][kind].Text, card < Saves, cards + card * step, withFx: true);
        }

        currentCard = null;
        if (vipclan) currentCard = boosters.Need<Element>(hasVip ? "vipdragon" : "fh_save");
        else if (Price is not null) currentCard = boosters.Need<Element>(TodaysCard);
        After(frame, () => currentCard?.Show("currentPlace", true));
        currentBooster.Node.SetActive(currentCard is not null);
        var used = Stock > 0 ? "1" : "0";
        if (currentCard is not null) currentBooster.SetType(currentCard.Name).SetValue(vipclan ? "free" : used);
        priceObj.SetActive(currentCard is not null && !vipclan && Stock == 0);
        priceText.Value = CoopUtil.FormatNumbers(Price ?? 0);
    }

    /// <summary>
    /// Shows the card with which members of the Dragon Order (paying players) or of some clans replace one of today's seven counted matches for free.
    /// "until" is the Unix time at which this advantage ends; after "turnsAfter" seconds, the card turns its front to the player.
    /// </summary>
    void DrawFree(string kind, bool canPay, JsonValue until, double turnsAfter)
    {
        DrawPaymentCard(kind, "free", !canPay, turnsAfter, withFx: false);
        boosters.Need<Element>(kind).Show("locked", CoopUtil.GetTimeDiff(until.Long) == 0);
    }

    /// <summary>
    /// Shows a way to pay as a card, which turns its front to the player after "turnsAfter" seconds. "isDim" darkens it, because the player can't pay
    /// with it now; "withFx" adds sparks.
    /// </summary>
    void DrawPaymentCard(string kind, string value, bool isDim, double turnsAfter, bool withFx)
    {
        var place = boosters.Need<Element>(kind);
        var card = place.Need<Card>("card");
        card.SetType(kind).SetValue(value);
        card.DrawBackSide();
        place.Show("fade", isDim);
        After(turnsAfter, () => card.TurnFrontSide(withFx));
    }

    void After(double seconds, Action act) => World.Tweens.Start(Node, new Sequence().Wait(seconds).Call(act));

    /// <summary>
    /// Accepts the offer to replace the weakest of today's seven counted matches with the new one if "ok" is 1, or declines it if "ok" is 0.
    /// </summary>
    void OnClick(int ok)
    {
        save = ok > 0;
        if (save && currentCard is null) return; // no more matches can be replaced today
        var paysWithGold = !vipclan && Stock <= 0;
        if (save && paysWithGold && Main.myData["gold"].Long < Price)
        {
            OnPlusGoldClick();
            return;
        }
        ConnectionManager.SendDailySeasonOffer(save ? offer : 0);
        Scores["daily_season_offer"] = 0;
        Btn.SetActive(false);
        if (save) return;
        After(1, AnimateOldShieldBack);
        After(4, Leave);
    }

    void Leave() => Main.ChangeScene(Main.SceneAfterMatch);

    void OnPlusGoldClick() => Main.ChangeScene("MarketScene");

    void SetSavePointsDatas_updated(string error) => OnDailySeasonOfferResult(error);

    /// <summary>
    /// Handles the server's reply after the player has accepted or declined to replace the weakest of today's seven counted matches. "error" is an
    /// error code, or empty for success.
    /// </summary>
    void OnDailySeasonOfferResult(string error)
    {
        if (!save) return;
        save = false;
        if (error != "")
        {
            Scores["daily_season_offer"] = offer;
            Btn.SetActive(true);
            Main.AlertDraw("", ReplyActions.ErrorText(error), true, false, "");
            return;
        }
        var stock = Stock - 1;
        var rest = Main.myData["gold"].Long - (Price ?? 0); // the server sends the new amounts a moment later
        After(.4, () => AnimatePayment(stock, rest));
        After(1.8, () => SoundManager.Play(SoundManager.instance.pontcsere_vegrehajtasa_fx));
        After(2.5, AnimateOldShieldAway);
        After(5.1, Leave);
    }

    /// <summary>
    /// Animates the payment for replacing one of today's seven counted matches. "stock" is the number of cards that are left, or -1 if the player
    /// pays with gold; "gold" is the gold that is left.
    /// </summary>
    void AnimatePayment(int stock, long gold)
    {
        if (vipclan || stock >= 0)
        {
            SoundManager.Play(SoundManager.instance.booster_raktaron_fx);
            Pulse(currentCard!, 1.4f);
            if (!vipclan) currentCard!.Need<Card>("card").SetValue(stock.ToString(CultureInfo.InvariantCulture));
            return;
        }
        SoundManager.Play(SoundManager.instance.marketplace_coin_fx);
        Pulse(goldPlace, 1.5f);
        DrawGold(gold);
        priceAnim.Value = "- " + priceText.Value;
        priceAnim.Opacity = 1;
        priceAnim.MoveTo(0, 60, 1).With(Ease.OutSine);
        priceAnim.FadeTo(0, 1).With(Ease.OutSine);
    }

    static void Pulse(Element element, float size) => element.ScaleTo(size, .4).With(Ease.InOutSine).Then(() => element.ScaleTo(1, .4).With(Ease.InOutSine));

    /// <summary>
    /// Moves the shield-shaped panel of the old match off the screen, because the new match has replaced it among the seven that count today.
    /// </summary>
    void AnimateOldShieldAway()
    {
        var old = (Element)smallShield.Node;
        old.MoveTo(0, -160, .6);
        old.FadeTo(0, .6);
        Particles.Play((Element)badShield.Node, "sparks");
    }

    /// <summary>
    /// Moves the shield-shaped panel of the weakest match back to its position, because the player keeps this match among the seven that count today.
    /// </summary>
    void AnimateOldShieldBack()
    {
        var old = (Element)smallShield.Node;
        old.MoveTo(0, 0, .6);
        old.ScaleTo(1, .6);
        ((Element)badShield.Node).FadeTo(0, .6);
        SoundManager.Play(SoundManager.instance.pontcsere_vegrehajtasa_fx);
    }
}
