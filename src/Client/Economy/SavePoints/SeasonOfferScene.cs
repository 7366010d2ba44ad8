using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>
/// Screen that offers to improve today's score: the new match replaces the weakest one. Unlike in <see cref="SavePointsScene"/>, the player can't
/// choose the match or how he pays.
/// </summary>
[DeveloperScreen]
public sealed class SeasonOfferScene : Component
{
    Text titleText = null!, scoreText = null!, scoreText2 = null!, priceText = null!, priceAnim = null!;
    Element shieldIcons = null!, boosters = null!, priceObj = null!, Btn = null!, goldPlace = null!;
    Card currentBooster = null!;

    /// <summary>
    /// Large shield-shaped panel for the new match, in spite of the name. It takes the position of the weakest of the seven matches that count today,
    /// which the new match can replace.
    /// </summary>
    PointShield badShield { get; set; } = null!;
    PointShield smallShield { get; set; } = null!;

    /// <summary>Element of the card with which the player pays for improving today's score; null if he can't improve it any more today.</summary>
    Element? currentCard;

    /// <summary>Season points of the new match with which the player can improve today's score.</summary>
    int offer;

    /// <summary>
    /// Whether the player can improve today's score for free, because of his clan or because he is a member of the Dragon Order (paying players).
    /// </summary>
    bool vipclan;

    /// <summary>Whether the player has accepted the offer to improve today's score.</summary>
    bool save;

    static JsonValue Scores => Main.myData["scores"];

    /// <summary>Number of times that the player has paid for improving today's score.</summary>
    static int Saves => Scores["daily_season_saves"].Int;

    /// <summary>
    /// Price in gold for replacing another of the seven matches that count today, if the player has no card of the kind <see cref="TodaysCard"/>.
    /// Null if he can't replace any more today.
    /// </summary>
    static int? Price => Config.save_booster_costs.Cast<int?>().ElementAtOrDefault(Saves);

    /// <summary>
    /// Card that the next replacement of a match in today's score costs: "save1" for the first one of the day, "save2" for the second, and so on.
    /// </summary>
    static string TodaysCard => "save" + (Saves + 1);

    /// <summary>
    /// Number of cards that the player has of the kind that he needs to replace another match today (see <see cref="TodaysCard"/>).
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
    /// Shows all cards with which a player can replace a weak match in today's score by a better one. Marks the card that will be used.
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

    /// <summary>Shows a card with which the player can replace a match in today's score for free.</summary>
    /// <param name="kind">"vipdragon" for members of the Dragon Order (paying players), or "fh_save" for players whose clan pays.</param>
    /// <param name="canPay">Whether the player can use the card now.</param>
    /// <param name="until">Unix time until which the card is valid.</param>
    /// <param name="turnsAfter">Seconds until the card turns its front to the player.</param>
    void DrawFree(string kind, bool canPay, JsonValue until, double turnsAfter)
    {
        DrawPaymentCard(kind, "free", !canPay, turnsAfter, withFx: false);
        boosters.Need<Element>(kind).Show("locked", CoopUtil.GetTimeDiff(until.Long) == 0);
    }

    /// <summary>Shows a card with which players can replace one of the seven matches that count today with a better one.</summary>
    /// <param name="kind">
    /// "save1" for the first replacement of the day, "save2" for the second, and so on. Two kinds are free: "vipdragon" for members of the Dragon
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

    /// <summary>Accepts the offer to improve today's score if "ok" is 1, or declines it if "ok" is 0.</summary>
    void OnClick(int ok)
    {
        save = ok > 0;
        if (save && currentCard is null) return; // the player has already replaced as many matches as he may in a day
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

    /// <summary>Receives the server's reply to the request to improve today's score: an error code, or an empty text for success.</summary>
    void SetSavePointsDatas_updated(string error) => OnDailySeasonOfferResult(error);

    /// <summary>Handles the server's reply to the request to improve today's score. "error" is an error code, or empty for success.</summary>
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

    /// <summary>Animates the player's payment for replacing a match in today's score by a better one.</summary>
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

    /// <summary>
    /// Moves the shield-shaped panel of the weakest match back to its position, because the player has declined to replace this match.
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
