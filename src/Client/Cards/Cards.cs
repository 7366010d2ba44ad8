namespace Vexillora.Client.Cards;

/// <summary>A card in a group, with the scale and rotation that it has in the layout.</summary>
public sealed record CardsData(Element go, float origScale, float origRot);

/// <summary>
/// Animates a group of cards that fly in, turn over and fly away. Child elements named "startPositionGo" and "endPositionGo" can set where
/// they come from and go to.
/// </summary>
public sealed class Cards : Component
{
    /// <summary>Duration of a card's flight to its place, and away from it, in seconds.</summary>
    const double FlyIn = .4, FlyOut = .3;

    readonly List<Tween> flights = [];

    public List<CardsData> cardsListData = [];

    /// <summary>Numbers of cards that have started to fly in, have arrived, have left, and have been turned face down.</summary>
    public int OnCardSlideInCounter, OnCardSlideInCompleteCounter, OnCardSlideOutCounter, OnCardSlideOutTurnBackCounter;

    /// <summary>Whether sparks fly when the cards turn, and whether they turn face up at all.</summary>
    public bool turnWithFx = true, turnIn = true;

    /// <summary>Shows the cards. If "anim" is true, they fly in; then "turnIn" turns them face up, and "turnWithFx" adds sparks.</summary>
    public void DrawStart(bool anim, bool turnWithFx, bool turnIn)
    {
        EnsureCards();
        (this.turnWithFx, this.turnIn) = (turnWithFx, turnIn);
        if (anim) DrawSlideInAnim(); else DrawOrigPos();
    }

    public void SetCardsType(List<string> types) => ForEach((card, i) => card.SetType(types[i]));
    public void SetCardsValue(List<string> values) => ForEach((card, i) => card.SetValue(values[i]));

    void ForEach(Action<Card, int> action)
    {
        EnsureCards();
        for (var i = 0; i < cardsListData.Count; i++) action(CardAt(i), i);
    }

    Card CardAt(int index) => cardsListData[index].go.Get<Card>()!;

    void EnsureCards()
    {
        if (cardsListData.Count == 0) GetCardList();
    }

    /// <summary>Finds the cards among the node's children, stores their scale and rotation, and turns them face down.</summary>
    public void GetCardList()
    {
        cardsListData = [.. Node.Children.OfType<Element>().Where(child => child.Get<Card>() is not null).Select(card => new CardsData(card, card.Scale, card.Rotation))];
        for (var i = 0; i < cardsListData.Count; i++) CardAt(i).DrawBackSide();
    }

    /// <summary>Puts all cards in their places without an animation.</summary>
    public void DrawOrigPos()
    {
        StopAnimations();
        foreach (var data in cardsListData) SetTransform(data, 0, 0, data.origScale, data.origRot);
    }

    static void SetTransform(CardsData data, float shiftX, float shiftY, float scale, float turn) =>
        (data.go.ShiftX, data.go.ShiftY, data.go.Scale, data.go.Rotation) = (shiftX, shiftY, scale, turn);

    /// <summary>Stops all cards that are flying in or away.</summary>
    void StopAnimations()
    {
        CancelCalls();
        foreach (var flight in flights) flight.Stop();
        flights.Clear();
    }

    public void DrawSlideInAnim()
    {
        StopAnimations();
        OnCardSlideInCounter = OnCardSlideInCompleteCounter = 0;
        for (var i = 0; i < cardsListData.Count; i++)
        {
            var data = cardsListData[i];
            var delay = Delay(i, .2);
            var (x, y) = OffsetTo("startPositionGo", data.go, 420);
            CardAt(i).DrawBackSide();
            CardAt(i).ShowMe();
            CallLater(nameof(SlideIn), delay);
            SetTransform(data, x, y, 0, 0);
            Fly(data, 0, 0, data.origScale, data.origRot, FlyIn, delay, OnCardSlideInComplete);
        }
    }

    void SlideIn()
    {
        SoundManager.Play(SoundManager.instance.kartya_megjelenik_fx);
        if (++OnCardSlideInCounter == cardsListData.Count && turnWithFx) SoundManager.Play(SoundManager.instance.magicCardSound);
    }

    void OnCardSlideInComplete()
    {
        var card = CardAt(OnCardSlideInCompleteCounter++);
        if (turnIn) card.TurnFrontSide(turnWithFx); else card.DrawBackSide();
    }

    /// <summary>Turns the cards face down one after another, while they fly away.</summary>
    public void DrawSlideOutAnim()
    {
        StopAnimations();
        OnCardSlideOutCounter = OnCardSlideOutTurnBackCounter = 0;
        for (var i = 0; i < cardsListData.Count; i++)
        {
            var data = cardsListData[i];
            var delay = Delay(i, .1);
            var (x, y) = OffsetTo("endPositionGo", data.go, -420);
            CardAt(i).ShowMe();
            CallLater(nameof(TurnBackSide), delay);
            SetTransform(data, 0, 0, data.origScale, data.origRot);
            Fly(data, x, y, 0, 0, FlyOut, delay, OnCardSlideOutComplete);
        }
    }

    /// <summary>Turns the next card of <see cref="cardsListData"/> face down.</summary>
    void TurnBackSide()
    {
        CardAt(OnCardSlideOutTurnBackCounter++).TurnBackSide();
        SoundManager.Play(SoundManager.instance.kartya_begyujtese_fx);
    }

    /// <summary>Hides the card that has just flown away.</summary>
    void OnCardSlideOutComplete() => CardAt(OnCardSlideOutCounter++).HideMe();

    /// <summary>
    /// Returns the delay before a card moves: "step" seconds for each card before it. With 20 or more cards, all move at the same time.
    /// </summary>
    double Delay(int index, double step) => index * Math.Max(0, step - cardsListData.Count / 20);

    /// <summary>
    /// Returns the offset from a card to the element with this name. Without such an element, returns the offset to the point "defaultY" units
    /// below the centre.
    /// </summary>
    (float X, float Y) OffsetTo(string name, Element card, float defaultY) =>
        Node.Find<Element>(name) is { } target ? (target.X - card.X, target.Y - card.Y) : (-card.X, defaultY - card.Y);

    /// <summary>Moves, scales and rotates a card gradually.</summary>
    /// <param name="shiftX">Final horizontal distance from the card's position in the layout, in layout units.</param>
    /// <param name="shiftY">Final vertical distance from the card's position in the layout, in layout units.</param>
    /// <param name="turn">Final rotation in degrees.</param>
    void Fly(CardsData data, float shiftX, float shiftY, float scale, float turn, double seconds, double delay, Action onArrival)
    {
        var card = data.go;
        flights.Add(World.Tweens.Start(Node, new Tween(seconds, () =>
        {
            var (x, y, size, angle) = (card.ShiftX, card.ShiftY, card.Scale, card.Rotation);
            return t => SetTransform(data, x + (shiftX - x) * t, y + (shiftY - y) * t, Math.Max(0, size + (scale - size) * t), angle + (turn - angle) * t);
        })).With(Ease.InOutBack).After(delay).Then(onArrival));
    }
}
