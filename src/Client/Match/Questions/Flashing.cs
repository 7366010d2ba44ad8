namespace Vexillora.Client.Match;

/// <summary>Draws the eye to one thing: when something begins to flash, whatever flashed before stops.</summary>
static class Flashing
{
    const string Tween = "Flash";

    /// <summary>Goes there and back between two opacities; an even number of times ends at the first.</summary>
    public static void Start(Element light, float rest, float peak, int times, double after = 0)
    {
        var tweens = (light.World ?? World.Current).Tweens;
        tweens.Stop(Tween);
        light.SetActive(true);
        light.Opacity = rest;
        tweens.Number(light, rest, peak, 1.5, opacity => light.Opacity = opacity).Flash(times).After(after).Id(Tween);
    }
}
