using SkiaSharp;

namespace Vexillora.Client.Core.Paintings;

/// <summary>Painted backgrounds for screens. Each one is painted only once, then scaled and cropped to the window.</summary>
[LayoutExtension]
static class ScreenBackgrounds
{
    /// <summary>Size of a painted background in pixels.</summary>
    const int Wide = 1680, High = 960; // in layout units, 21:9 windows are 1680 wide, and 4:3 windows 960 high

    /// <summary>Delay in seconds after the start before the "day" background is painted, because the first screens don't show it.</summary>
    const double DayDelay = 20;

    static readonly Dictionary<string, Lazy<SKImage>> pictures = [];

    public static void Register()
    {
        Paint("evening", LandscapePainter.Evening, 0);
        Paint("day", LandscapePainter.Day, DayDelay);
        Art.Register("logo", (canvas, place, painter, art) => GoldenLetters.Draw(canvas, place, painter, art.Data));
    }

    /// <summary>Registers a background for layouts. It is painted on another thread after "seconds", or earlier if a screen shows it.</summary>
    static void Paint(string name, LandscapePainter.Palette palette, double seconds)
    {
        if (!pictures.ContainsKey(name))
        {
            var picture = pictures[name] = new(() =>
            {
                using var surface = SKSurface.Create(new SKImageInfo(Wide, High));
                LandscapePainter.Draw(surface.Canvas, SKRect.Create(Wide, High), palette);
                return surface.Snapshot();
            });
            Task.Delay(TimeSpan.FromSeconds(seconds)).ContinueWith(_ => picture.Value, TaskScheduler.Default);
        }
        Art.Register(name, (canvas, place, _, _) => Cover(canvas, place, pictures[name].Value));
    }

    static void Cover(SKCanvas canvas, SKRect place, SKImage picture)
    {
        var scale = Math.Max(place.Width / picture.Width, place.Height / picture.Height);
        var part = SKRect.Create(place.Width / scale, place.Height / scale);
        part.Offset((picture.Width - part.Width) / 2, (picture.Height - part.Height) / 2);
        canvas.DrawImage(picture, part, place, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }
}
