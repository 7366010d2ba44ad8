namespace Vexillora.Client.Match;

/// <summary>Makes an element flash, to draw attention to it. Only one element flashes at a time.</summary>
static class Flashing
{
    const string Tween = "Flash";

    /// <summary>
    /// Fades an element back and forth between the opacities "rest" and "peak". "times" counts each direction, so an even number ends at "rest".
    /// "after" is the delay in seconds.
    /// </summary>
    public static void Start(Element light, float rest, float peak, int times, double after = 0)
    {
        var tweens = (light.World ?? World.Current).Tweens;
        tweens.Stop(Tween);
        light.SetActive(true);
        light.Opacity = rest;
        tweens.Number(light, rest, peak, 1.5, opacity => light.Opacity = opacity).Flash(times).After(after).Id(Tween);
    }
}
