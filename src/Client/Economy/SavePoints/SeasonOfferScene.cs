using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>
/// Simpler version of <see cref="SavePointsScene"/>: the player can pay for a better match to count in place of the day's weakest one. By default,
/// only the first seven matches of a day count for the season.
/// </summary>
[DeveloperScreen]
public sealed class SeasonOfferScene : Component
{
    Text titleText = null!, scoreText = null!, scoreText2 = null!, priceText = null!, priceAnim = null!;
    Element shieldIcons = null!, boosters = null!, priceObj = null!, Btn = null!, goldPlace = null!;
    Card currentBooster = null!;

    /// <summary>
    /// Shield-shaped panel that shows the better match, in spite of the name. The weak match that it can replace is shown on
    /// <see cref="smallShield"/>.
    /// </summary>
    PointShield badShield { get; set; } = null!;
    PointShield smallShield { get; set; } = null!;

    /// <summary>
    /// Element of the card that pays for the offer on this screen; null if the player has already paid as often as he may in a day.
    /// </summary>
    Element? currentCard;

    /// <summary>Season points of a match that doesn't count yet. The player can pay for it to count in place of the day's weakest one.</summary>
    int offer;

    /// <summary>
    /// Whether the offer on this screen is free, because of the player's clan or because he is a member of the Dragon Order (paying players).
    /// </summary>
    bool vipclan;

    /// <summary>Whether the player has accepted the offer on this screen.</summary>
    bool save;

    static JsonValue Scores => Main.myData["scores"];

    /// <summary>Number of weak matches that the player has paid to replace with better ones today.</summary>
    static int Saves => Scores["daily_season_saves"].Int;

    /// <summary>
    /// Price in gold of the offer on this screen, for a player who has no card of the kind <see cref="TodaysCard"/>. Null if he has already paid as
    /// often as he may in a day.
    /// </summary>
    static int? Price => Config.save_booster_costs.Cast<int?>().ElementAtOrDefault(Saves);

    /// <summary>
    /// Kind of card that pays for the offer on this screen: "save1" for the player's first payment of the day, "save2" for the second, and so on.
    /// </summary>
    static string TodaysCard => "save" + (Saves + 1);

    /// <summary>Number of cards of the kind <see cref="TodaysCard"/> that the player has.</summary>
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

    /// <summary>Shows all cards that can pay for offers on this screen, and marks the one that will be used.</summary>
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

    /// <summary>Shows a card that makes the offer on this screen free.</summary>
    /// <param name="kind">"vipdragon" for members of the Dragon Order (paying players), or "fh_save" for players whose clan pays.</param>
    /// <param name="canPay">Whether the player can use the card now.</param>
    /// <param name="until">Unix time until which the card is valid.</param>
    /// <param name="turnsAfter">Seconds until the card turns its front to the player.</param>
    void DrawFree(string kind, bool canPay, JsonValue until, double turnsAfter)
    {
        DrawPaymentCard(kind, "free", !canPay, turnsAfter, withFx: false);
        boosters.Need<Element>(kind).Show("locked", CoopUtil.GetTimeDiff(until.Long) == 0);
    }

    /// <summary>Shows a card that can pay for offers on this screen.</summary>
    /// <param name="kind">
    /// "save1" for the first payment of the day, "save2" for the second, and so on. Two kinds are free: "vipdragon" for members of the Dragon
    /// Order (paying players), and "fh_save" for players whose clan pays.
    /// </param>
    /// <param name="value">How many of these cards the player has, or "free".</param>
    /// <param name="isDim">Whether the card is darkened, because the player can't use it now.</param>
    /// <param name="turnsAfter">Seconds until the card turns its front to the player.</param>
    /// <param name="withFx">Whether sparks appear when the card turns.</param>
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

    /// <summary>Accepts the offer on this screen if "ok" is 1, or declines it if "ok" is 0.</summary>
    void OnClick(int ok)
    {
        save = ok > 0;
        if (save && currentCard is null) return; // the player can't pay again today for a better match to count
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

    /// <summary>Receives the server's reply after the player has accepted the offer: an error code, or an empty text for success.</summary>
    void SetSavePointsDatas_updated(string error) => OnDailySeasonOfferResult(error);

    /// <summary>
    /// Handles the server's reply after the player has accepted the offer on this screen. "error" is an error code, or empty for success.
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

    /// <summary>Animates how the player pays for the offer on this screen.</summary>
    /// <param name="stock">Number of cards that he has left, or -1 if he pays with gold.</param>
    /// <param name="gold">Amount of gold that he has left.</param>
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

    /// <summary>Moves the shield-shaped panel of the old match off the screen, because the new match has replaced it.</summary>
    void AnimateOldShieldAway()
    {
        var old = (Element)smallShield.Node;
        old.MoveTo(0, -160, .6);
        old.FadeTo(0, .6);
        Particles.Play((Element)badShield.Node, "sparks");
    }

    /// <summary>Moves the shield-shaped panel of the weakest match back to its position after the player has declined the offer.</summary>
    void AnimateOldShieldBack()
    {
        var old = (Element)smallShield.Node;
        old.MoveTo(0, 0, .6);
        old.ScaleTo(1, .6);
        ((Element)badShield.Node).FadeTo(0, .6);
        SoundManager.Play(SoundManager.instance.pontcsere_vegrehajtasa_fx);
    }
}
