namespace Vexillora.Client.Cards;

/// <summary>Particle effects for a card that is turned over: a burst, then flashes of lightning.</summary>
static class CardSparks
{
    /// <summary>Flashes of lightning: seconds after the start, and position on the card, where 0 is the middle, and -1 and 1 are the edges.</summary>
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
