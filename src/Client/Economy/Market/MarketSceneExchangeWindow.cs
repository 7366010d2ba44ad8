using Vexillora.Client.Places;

namespace Vexillora.Client.Economy;

/// <summary>Window in which the player buys and sells one kind of card. The 3D scene shows the card and the gold on a pair of scales.</summary>
public sealed class MarketSceneExchangeWindow : TradeController
{
    /// <summary>Tilt of the scales while the card is heavier, and while the gold is heavier: from -1 (left pan down) to 1 (right pan down).</summary>
    const float CardTilt = -.55f, GoldTilt = .35f;

    /// <summary>Vertical positions of the card and the gold relative to the pans of the scales on which they lie, in layout units.</summary>
    const float CardOffset = -150, GoldOffset = -70;

    /// <summary>Text keys for each kind of booster (a card for use in matches): its description, and the address of a web page about it.</summary>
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

    /// <summary>Whether the scales in the 3D scene have tilted towards the card, as they do whenever this window opens.</summary>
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

    /// <summary>Moves the card and the gold along with the pans of the scales in the 3D scene.</summary>
    protected override void Frame()
    {
        if (Place is not { IsReady: true } place) return;
        if (!hasTipped)
        {
            Scales.Tip(place, CardTilt);
            hasTipped = true;
        }
        PlaceInPan((Element)card.Node, right: false, CardOffset);
        PlaceInPan(coins, right: true, GoldOffset);

        void PlaceInPan(Element element, bool right, float height)
        {
            if (Scales.FindPan(place, right) is not { } pan) return;
            var position = place.ToPagePoint(pan.Position);
            (element.X, element.Y) = (position.X - element.Bounds.Width / 2, position.Y + height);
        }
    }

    /// <summary>
    /// Animates the gold on the scales in the 3D scene: it drops into a pan when the player buys a card, and jumps out when he sells one.
    /// </summary>
    protected override void AnimateTrade(bool bought)
    {
        SoundManager.Play(SoundManager.instance.marketplace_coin_fx);
        if (Place is not { } place) return;
        World.Tweens.Stop("gold");
        if (bought) coins.MoveTo(0, -260, 0).Then(() => coins.MoveTo(0, 0, .35).With(Ease.InQuad));
        else Particles.Play(coins, "coins");
        World.Tweens.Start(coins, new Sequence()
            .Add(coins.ScaleTo(bought ? 1 : 0, .2))
            .Wait(bought ? .2 : 0).Call(() => Scales.Tip(place, bought ? GoldTilt : CardTilt))
            .Wait(2).Add(coins.ScaleTo(0, .25)).Call(() => Scales.Tip(place, CardTilt))).Id("gold");
    }
}
