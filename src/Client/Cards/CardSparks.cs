namespace Vexillora.Client.Cards;

/// <summary>The magic around a precious card that turns: a burst, then lightning that jumps about.</summary>
static class CardSparks
{
    // When, and where on the card: 0 is its middle, 1 its edge.
    static readonly (double After, float X, float Y)[] bolts = [(.4, 0, 0), (.7, -1, 0), (1, 1, .95f), (1.3, 0, -.95f), (1.6, -1, .95f)];

    public static void Play(Element card)
    {
        Start(card, "cardburst", 0, 0);
        foreach (var (after, x, y) in bolts)
            card.World?.Tweens.Start(card, new Sequence().Wait(after).Call(() => Start(card, "cardbolt", x, y)));
    }

    static void Start(Element card, string effect, float x, float y)
    {
        if (!card.Active) return;
        var sparks = Particles.Play(card, effect);
        sparks.X += x * card.Bounds.Width / 2 * card.ScaleX;
        sparks.Y += y * card.Bounds.Height / 2 * card.ScaleY;
        sparks.Scale = card.ScaleX * card.Bounds.Width / 140;
    }
}
