using System.Globalization;

namespace Vexillora.Client.Cards;

/// <summary>
/// A card that shows a reward, price or booster. Its icon depends on the kind of card, its colours usually on how much gold the card is worth. In a
/// layout: <c>&lt;use layout="Card" w="70" h="98"/&gt;</c>
/// </summary>
public sealed class Card : Component, INoPressAnimation
{
    const float Width = 140;

    /// <summary>Kinds of cards that have an icon of their own, such as "half" (a booster).</summary>
    static readonly string[] kinds =
        [.. CardKinds.Boosters, .. CardKinds.Saves, "boosters", "saves", "seasonbonus", "fh_save", "days", "vipdragon", "free"];

    static readonly string[] gems = ["emerald", "sapphire", "ruby"];

    /// <summary>Names of boosters in capital letters, which some of the server's messages use.</summary>
    static readonly string[] capitalisedKinds = [.. CardKinds.Boosters.Select(kind => kind.ToUpperInvariant())];

    /// <summary>Theme colours for the back and front of a card, by its tier (colour scheme), such as "gold" for very valuable cards.</summary>
    static readonly Dictionary<string, (string Back, string Front)> tiers = new()
    {
        ["common"] = ("common", "common"),
        ["bronze"] = ("bronze", "bronze"),
        ["silver"] = ("silver", "silver"),
        ["gold"] = ("goldtier", "goldtier"),
        ["mystery"] = ("legend", "common"),
        ["red"] = ("danger", "danger"),
        ["green"] = ("success", "success"),
        ["emerald"] = ("emerald", "emerald"),
        ["sapphire"] = ("sapphire", "sapphire"),
        ["ruby"] = ("ruby", "ruby"),
    };

    /// <summary>Lowest value, in pieces of gold, at which a card gets each tier (colour scheme).</summary>
    static readonly (long From, string Tier)[] tierValues = [(500_000, "gold"), (100_000, "silver"), (20_000, "bronze"), (long.MinValue, "common")];

    // Elements of the layout.
    Element body = null!;
    public Element front = null!, back = null!, frontBg = null!, backBg = null!;
    public Icon frontIcon = null!, frontGem = null!, backIcon = null!;
    public Art shine = null!;
    public Text value = null!;

    /// <summary>Seconds for turning the card halfway, until it is seen from the edge.</summary>
    public float animSpeed = .2f;

    /// <summary>Visible face: "front" or "back".</summary>
    public string state = "front";

    /// <summary>Kind of the card, such as "gold", and the text on it, such as "2000".</summary>
    public string mytype = "", myvalue = "";

    /// <summary>Whether a click turns the card over.</summary>
    public bool turnable;

    Sequence? turning;

    Element OwnElement => (Element)Node;

    /// <summary>Ratio of the element's width to the width for which the card's layout is made.</summary>
    float BaseScale => OwnElement.Width.IsFixed ? OwnElement.Width.Units / Width : 1;

    protected override void Created()
    {
        front.Effect = new CardTurnEffect(front, 1);
        back.Effect = new CardTurnEffect(back, -1);
        Lift(0);
        if (turnable) Node.GetOrAdd<Button>().OnClick(TurnAround);
    }

    /// <summary>
    /// Sets the kind of the card: "gold", a gem ("emerald", "sapphire" or "ruby"), or a name from the list <see cref="kinds"/>, such as "half" (a
    /// booster). Must be called before <see cref="SetValue"/>.
    /// </summary>
    public Card SetType(string kind)
    {
        mytype = kind;
        var picture = capitalisedKinds.Contains(kind) ? kind.ToLowerInvariant() : kind;
        frontIcon.SetActive(!gems.Contains(kind));
        frontIcon.IconName = kinds.Contains(picture) ? picture : "bag";
        return this;
    }

    /// <summary>Sets the text of the card: an amount, "?" for a surprise, "free", or any other text.</summary>
    public Card SetValue(string text)
    {
        value.Value = myvalue = text;
        if (text == "?") SetTier("mystery");
        else if (text == "free")
        {
            SetTier("green");
            value.Value = myvalue = "";
        }
        else if (gems.Contains(mytype)) SetTier(mytype);
        else if (text == "0") SetTier("red");
        else if (long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number))
        {
            var worth = (Int128)number * Math.Max(1, Prices.OfCard(capitalisedKinds.Contains(mytype) ? mytype.ToLowerInvariant() : mytype));
            SetTier(tierValues.First(w => worth >= w.From).Tier);
        }
        value.SetActive(myvalue != ""); // without a text, the icon gets the whole card
        return this;
    }

    /// <summary>Returns the kind of the card, such as "gold"; not its C# type.</summary>
    public new string GetType() => mytype;

    /// <summary>Returns the text on the card, such as the amount of gold; empty if there is none.</summary>
    public string GetValue() => myvalue;

    /// <summary>Sets the colours, pattern and gem of the card by its tier, such as "silver", "mystery" or "ruby".</summary>
    public void SetTier(string tier)
    {
        (backBg.Tint, frontBg.Tint) = tiers.GetValueOrDefault(tier, tiers["common"]);
        shine.Data = tier;
        backIcon.IconName = tier == "mystery" ? "help" : "shield";
        frontGem.SetActive(gems.Contains(tier));
        if (gems.Contains(tier)) frontGem.IconName = tier;
    }

    public void ShowMe() => Node.SetActive(true);
    public void HideMe() => Node.SetActive(false);

    public void DrawFrontSide() => ShowSide("front");
    public void DrawBackSide() => ShowSide("back");

    /// <summary>Shows one side of the card at once, without an animation. "side" is "front" or "back".</summary>
    void ShowSide(string side)
    {
        turning?.Stop();
        state = side;
        (front.ScaleX, back.ScaleX) = side == "front" ? (1, 0) : (0, 1);
        front.ScaleY = back.ScaleY = 1;
        Lift(0);
    }

    public void TurnAround()
    {
        if (!turnable) return;
        if (state == "front") TurnBackSide(); else TurnFrontSide(true);
    }

    /// <summary>Turns the card face down in an animation.</summary>
    public void TurnBackSide() => AnimateTurn(front, back, () => { }, DrawBackSide);

    /// <summary>Turns the card face up in an animation; "withFx" adds sparks.</summary>
    public void TurnFrontSide(bool withFx)
    {
        if (withFx) CardSparks.Play(OwnElement);
        AnimateTurn(back, front, () => SoundManager.Play(SoundManager.instance.cardTurnSound), DrawFrontSide);
    }

    /// <summary>
    /// Animates the turn of the card: one face narrows until it disappears, then the other one widens. "halfway" runs between the two.
    /// </summary>
    void AnimateTurn(Element from, Element to, Action halfway, Action done)
    {
        turning?.Stop();
        turning = World.Tweens.Start(Node, new Sequence()
            .Add(Narrow(from, 0))
            .Call(halfway)
            .Add(Narrow(to, 1))
            .Call(done));
    }

    Tween Narrow(Element face, float width) => new Tween(animSpeed, () =>
    {
        var start = face.ScaleX;
        return t =>
        {
            face.ScaleX = start + (width - start) * t;
            var seen = Math.Max(front.ScaleX, back.ScaleX);
            Lift(MathF.Sqrt(1 - seen * seen));
        };
    }).With(width == 0 ? Ease.InSine : Ease.OutSine);

    /// <summary>Raises and enlarges the card while it turns. "height" is 0 when it lies flat, and 1 halfway through the turn.</summary>
    void Lift(float height)
    {
        body.Scale = BaseScale * (1 + .08f * height);
        body.ShiftY = -12 * BaseScale * height;
    }
}
