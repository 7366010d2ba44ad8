using System.Globalization;
using Vexillora.Client.DevTools;

namespace Vexillora.Client.Economy;

/// <summary>The save points in their short form: the weakest match of the day gives way, and the server takes what pays.</summary>
[FromPanel]
public sealed class SeasonOfferScene : Component
{
    const int None = -1;
    const double Reject = 4, Accept = 5.1;

    Text titleText = null!, scoreText = null!, scoreText2 = null!, priceText = null!, priceAnim = null!;
    Element shieldIcons = null!, boosters = null!, priceObj = null!, Btn = null!, goldPlace = null!;

    /// <summary>The weakest match of today, and what pays for its place.</summary>
    PointShield badShield { get; set; } = null!;
    Element? currentCard;

    /// <summary>A free save pays; the player has accepted.</summary>
    bool vipclan, save;

    static JsonValue Scores => Main.myData["scores"];
    static int Saves => Scores["daily_season_saves"].Int;

    /// <summary>Today's step in gold; none when all are used.</summary>
    static int? Price => Config.save_booster_costs.Cast<int?>().ElementAtOrDefault(Saves);

    static int Stock => Main.myData["boosters"]["save" + (Saves + 1)].Int;

    protected override void FirstFrame()
    {
        titleText.SetKey("season_point_change");
        Node.Say("GOLD_PANEL_TEXT", CoopUtil.FormatNumbers(Main.myData["gold"].Long));
        DrawShields();
        DrawPayers();
    }

    void DrawShields()
    {
        var (offer, games, history) = (Scores["daily_season_offer"].Int, Scores["daily_season_games"].Int, Scores["daily_season_history"]);
        var weakest = 0;
        for (var game = 1; game < games; game++)
            if (history[game].Int < history[weakest].Int) weakest = game;
        var shields = shieldIcons.GetAll<PointShield>().ToArray();
        badShield = shields[weakest];
        for (var place = 0; place < shields.Length; place++)
        {
            var (points, type) = place >= games ? (None, 0) : place == weakest ? (offer == 0 ? None : offer, Scores["daily_season_offer_type"].Int) : (history[place].Int, Scores["daily_season_gtypes"][place].Int);
            shields[place].Draw(points, type, place + 1, points switch { < 0 => -100, < 500 => 0, < 700 => 1, _ => 2 });
        }
        badShield.ShowHighlight();
        var now = Scores["daily_season_points"].Int;
        scoreText.Value = now.ToString(CultureInfo.InvariantCulture);
        scoreText2.Value = (offer < 1 ? now : now + offer - (games > 0 ? history[weakest].Int : 0)).ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>The Dragon Order's free save comes before the clan's here; then today's card, or its price.</summary>
    void DrawPayers()
    {
        var (hasVip, hasClan) = (SavePointsBoosters.HasVipSave, SavePointsBoosters.HasClanSave);
        vipclan = hasVip || hasClan;
        var paying = hasVip ? "vipdragon" : hasClan ? "fh_save" : "save" + (Saves + 1);
        currentCard = null;
        var turns = new Sequence().Wait(1.2);
        foreach (var place in boosters.Elements.Where(place => place.Find("card") is not null).ToArray())
        {
            var card = place.Need<Card>("card");
            var step = place.Name.StartsWith("save", StringComparison.Ordinal) ? place.Name[^1] - '1' : None;
            card.SetType(place.Name).SetValue(step < 0 ? "free" : Main.myData["boosters"][place.Name].Text);
            card.DrawBackSide();
            place.Show("fade", step >= 0 ? step < Saves : place.Name == "vipdragon" ? !hasVip : !hasClan);
            place.Show("locked", step < 0 && CoopUtil.GetTimeDiff((place.Name == "vipdragon" ? Main.myData["vip_expire"] : Main.myData["boosters"]["fh_save"]).Long) == 0);
            turns.Call(() => card.TurnFrontSide(true)).Wait(.2);
            if (place.Name == paying) currentCard = place;
        }
        turns.Wait(.5).Call(() => currentCard?.Show("currentPlace", true));
        World.Tweens.Start(Node, turns);
        priceObj.SetActive(!vipclan && Price is not null && Stock == 0);
        priceText.Value = CoopUtil.FormatNumbers(Price ?? 0);
    }

    /// <summary>1 accepts, 0 lets the offer go.</summary>
    void OnClick(int ok)
    {
        var offer = Scores["daily_season_offer"].Int;
        save = ok > 0;
        if (save && !vipclan)
        {
            if (Price is not { } price) return; // no save is left today
            if (Stock <= 0 && Main.myData["gold"].Long < price)
            {
                OnPlusGoldClick();
                return;
            }
        }
        ConnectionManager.SendDailySeasonOffer(save ? offer : 0);
        Btn.SetActive(false);
        if (save) return;
        Scores["daily_season_offer"] = 0;
        SoundManager.Play(SoundManager.instance.pontcsere_vegrehajtasa_fx);
        ((Element)badShield.Node).FadeTo(0, .6).After(1);
        Leave(Reject);
    }

    void Leave(double after) => World.Tweens.Start(Node, new Sequence().Wait(after).Call(() => Main.ChangeScene(Main.LandingScene)));

    void OnPlusGoldClick() => Main.ChangeScene("MarketScene");

    void SetSavePointsDatas_updated(string error) => OnDailySeasonOfferResult(error);

    void OnDailySeasonOfferResult(string error)
    {
        if (!save) return;
        save = false;
        if (error != "")
        {
            Btn.SetActive(true);
            Main.AlertDraw("", error, true, false, "");
            return;
        }
        Scores["daily_season_offer"] = 0;
        Pay();
        World.Tweens.Start(Node, new Sequence().Wait(1.8).Call(() =>
        {
            SoundManager.Play(SoundManager.instance.pontcsere_vegrehajtasa_fx);
            Particles.Play((Element)badShield.Node, "sparks");
        }));
        Leave(Accept);
    }

    void Pay()
    {
        if (priceObj.ActiveSelf)
        {
            SoundManager.Play(SoundManager.instance.marketplace_coin_fx);
            priceAnim.Value = "- " + priceText.Value;
            priceAnim.Opacity = 1;
            priceAnim.MoveTo(0, 60, 1).With(Ease.OutSine);
            priceAnim.FadeTo(0, 1).With(Ease.OutSine);
            goldPlace.ScaleTo(1.3f, .4).Then(() => goldPlace.ScaleTo(1, .4));
        }
        else
        {
            SoundManager.Play(SoundManager.instance.booster_raktaron_fx);
            currentCard?.ScaleTo(1.3f, .4).Then(() => currentCard!.ScaleTo(1, .4));
        }
    }
}
