using Vexillora.Client.Places;

namespace Vexillora.Client.Economy;

/// <summary>Window for buying and selling one kind of card. The card and the gold lie on the merchant's scales.</summary>
public sealed class MarketSceneExchangeWindow : TradeController
{
    /// <summary>How far the scales tip when the card is heavier, and when the gold is: -1 moves the left pan all the way down, 1 the right one.</summary>
    const float CardWeighs = -.55f, GoldWeighs = .35f;

    /// <summary>Vertical offsets with which the card and the gold seem to stand in the pans of the scales.</summary>
    const float CardStands = -150, GoldStands = -70;

    static readonly Dictionary<string, (string Text, string Page)> helps = new()
    {
        ["half"] = ("GM_help_booster_hammer", "GM_help_booster_question_url"),
        ["answ"] = ("GM_help_booster_publicop", "GM_help_booster_question_url"),
        ["aver"] = ("GM_help_booster_parrot", "GM_help_booster_question_url"),
        ["rang"] = ("GM_help_booster_telescope", "GM_help_booster_question_url"),
        ["wings"] = ("GM_help_booster_wings", "GM_help_booster_tactical_url"),
        ["build"] = ("GM_help_booster_build", "GM_help_booster_tactical_url"),
    };

    public Card card = null!;

    Icon coins = null!;

    /// <summary>Whether the scales have already tipped towards the card.</summary>
    bool hasTipped;

    protected override Card Chosen => card;

    static PlaceView? Place => MarketScene.instance?.place;

    protected override void FirstFrame()
    {
        foreach (var help in Node.Need<Element>("BOOSTERS CONTENT").Elements)
        {
            var (title, text) = helps.TryGetValue(help.Name, out var booster)
                ? (Lang.Get(booster.Text + "_title"), Lang.Get(booster.Text + "_desc"))
                : (Lang.Get("market_save_title").With("$num", help.Name[^1..]), Lang.Get("market_save_desc").With("$num", help.Name[^1..]));
            help.SetText("TITLE", title);
            help.SetText("TEXT", text);
        }
    }

    protected override void Shown()
    {
        MarketScene.instance?.MoveCamera("scales");
        coins.Scale = 0;
        hasTipped = false;
    }

    protected override void Hidden()
    {
        if (MarketScene.instance is not { } market) return;
        Scales.Tip(market.place, 0);
        market.MoveCamera("market");
    }

    public void Draw(Card chosen)
    {
        foreach (var help in Node.Need<Element>("BOOSTERS CONTENT").Elements) help.SetActive(help.Name == chosen.mytype);
        SelectCard(chosen);
        card.DrawFrontSide();
    }

    void OpenHelp()
    {
        var page = "";
        if (card.mytype.Contains("save")) page = "GM_help_booster_save_url";
        else if (helps.TryGetValue(card.mytype, out var booster)) page = booster.Page;
        if (page != "") WebAddress.Open(Lang.Get(page));
    }

    public void OnCloseClick() => Node.SetActive(false);

    /// <summary>Keeps the card and the gold in the pans of the scales, which move in the 3D scene.</summary>
    protected override void Frame()
    {
        if (Place is not { IsReady: true } place) return;
        if (!hasTipped)
        {
            Scales.Tip(place, CardWeighs);
            hasTipped = true;
        }
        Stand((Element)card.Node, right: false, CardStands);
        Stand(coins, right: true, GoldStands);

        void Stand(Element thing, bool right, float height)
        {
            if (Scales.Pan(place, right) is not { } pan) return;
            var at = place.ToPagePoint(pan.Position);
            (thing.X, thing.Y) = (at.X - thing.Bounds.Width / 2, at.Y + height);
        }
    }

    /// <summary>Animates the gold: it drops into its pan when a card is bought, and jumps out when one is sold.</summary>
    protected override void AnimateTrade(bool bought)
    {
        SoundManager.Play(SoundManager.instance.marketplace_coin_fx);
        if (Place is not { } place) return;
        World.Tweens.Stop("gold");
        if (bought) coins.MoveTo(0, -260, 0).Then(() => coins.MoveTo(0, 0, .35).With(Ease.InQuad));
        else Particles.Play(coins, "coins");
        World.Tweens.Start(coins, new Sequence()
            .Add(coins.ScaleTo(bought ? 1 : 0, .2))
            .Wait(bought ? .2 : 0).Call(() => Scales.Tip(place, bought ? GoldWeighs : CardWeighs))
            .Wait(2).Add(coins.ScaleTo(0, .25)).Call(() => Scales.Tip(place, CardWeighs))).Id("gold");
    }
}
