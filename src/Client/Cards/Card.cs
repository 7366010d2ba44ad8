using System.Globalization;

namespace Vexillora.Client.Cards;

/// <summary>
/// A card for rewards, prices and boosters: "&lt;use layout="Card" w="70" h="98"/&gt;" in any size of its proportions. Its
/// kind gives the picture; kind and value together the tier, which gives the colour of both faces.
/// </summary>
public sealed class Card : Component, IKeepsStill
{
    const float Width = 140;

    /// <summary>Kinds whose pictures bear their names, with the gold that one of each is worth. All others show a bag of gold.</summary>
    static readonly Dictionary<string, long> kinds = new()
    {
        ["half"] = 2000,
        ["answ"] = 2000,
        ["aver"] = 2000,
        ["rang"] = 2000,
        ["build"] = 2000,
        ["wings"] = 2000,
        ["save1"] = 20_000,
        ["save2"] = 50_000,
        ["save3"] = 100_000,
        ["save4"] = 200_000,
        ["save5"] = 500_000,
        ["boosters"] = 1,
        ["saves"] = 1,
        ["seasonbonus"] = 1,
        ["fh_save"] = 1,
        ["days"] = 1,
        ["vipdragon"] = 1,
        ["free"] = 1,
    };

    static readonly string[] gems = ["emerald", "sapphire", "ruby"];

    /// <summary>Some senders write boosters in capitals.</summary>
    static readonly string[] capitals = ["HALF", "ANSW", "AVER", "RANG", "BUILD", "WINGS"];

    /// <summary>The colours of the faces.</summary>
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

    /// <summary>Up to which worth a tier reaches.</summary>
    static readonly (long From, string Tier)[] worths = [(500_000, "gold"), (100_000, "silver"), (20_000, "bronze"), (long.MinValue, "common")];

    // The parts of the layout.
    Element body = null!;
    public Element front = null!, back = null!, frontBg = null!, backBg = null!;
    public Icon frontIcon = null!, frontGem = null!, backIcon = null!;
    public Art shine = null!;
    public Text value = null!;

    /// <summary>Seconds for half a turn.</summary>
    public float animSpeed = .2f;

    /// <summary>The face that is seen: "front" or "back".</summary>
    public string state = "front";

    public string mytype = "", myvalue = "";

    /// <summary>Whether a click turns it.</summary>
    public bool turnable;

    Sequence? turning;

    Element Place => (Element)Node;

    /// <summary>Its size beside the one that it is drawn in.</summary>
    float Size => Place.Width.IsFixed ? Place.Width.Units / Width : 1;

    protected override void Created()
    {
        front.Effect = new CardTurn(front, 1);
        back.Effect = new CardTurn(back, -1);
        Lift(0);
        if (turnable) Node.GetOrAdd<Button>().OnClick(TurnAround);
    }

    /// <summary>Comes before the value, which needs it to find the tier.</summary>
    public Card SetType(string kind)
    {
        mytype = kind;
        var picture = capitals.Contains(kind) ? kind.ToLowerInvariant() : kind;
        frontIcon.SetActive(!gems.Contains(kind));
        frontIcon.Picture = kinds.ContainsKey(picture) ? picture : "bag";
        return this;
    }

    /// <summary>A number, "?" for a surprise, "free", or any other text.</summary>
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
            var worth = (Int128)number * kinds.GetValueOrDefault(capitals.Contains(mytype) ? mytype.ToLowerInvariant() : mytype, 1);
            SetTier(worths.First(w => worth >= w.From).Tier);
        }
        value.SetActive(myvalue != ""); // without one, the picture has the whole card
        return this;
    }

    public new string GetType() => mytype;
    public string GetValue() => myvalue;

    public void SetTier(string tier)
    {
        (backBg.Tint, frontBg.Tint) = tiers.GetValueOrDefault(tier, tiers["common"]);
        shine.Data = tier;
        backIcon.Picture = tier == "mystery" ? "help" : "shield";
        frontGem.SetActive(gems.Contains(tier));
        if (gems.Contains(tier)) frontGem.Picture = tier;
    }

    public void ShowMe() => Node.SetActive(true);
    public void HideMe() => Node.SetActive(false);

    public void DrawFrontSide() => Snap("front");
    public void DrawBackSide() => Snap("back");

    void Snap(string side)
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

    public void TurnBackSide() => Turn(front, back, () => { }, DrawBackSide);

    public void TurnFrontSide(bool withFx)
    {
        if (withFx) CardSparks.Play(Place);
        Turn(back, front, () => SoundManager.Play(SoundManager.instance.cardTurnSound), DrawFrontSide);
    }

    /// <summary>One face narrows to its edge, then the other one opens. A new turn takes the place of one that isn't done.</summary>
    void Turn(Element from, Element to, Action halfway, Action done)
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

    /// <summary>Hands take a card up to turn it.</summary>
    void Lift(float height)
    {
        body.Scale = Size * (1 + .08f * height);
        body.ShiftY = -12 * Size * height;
    }
}
