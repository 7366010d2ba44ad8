using SkiaSharp;

namespace Vexillora.Client.Core.Paintings;

/// <summary>Painted backdrops for layouts: each is painted once, larger than needed, and cut to the window.</summary>
[ForLayouts]
static class Scenery
{
    // As wide as the widest window and as high as the highest, so that every window shows a part of it.
    const int Wide = 1680, High = 960;

    /// <summary>Seconds until the one is painted that no early screen shows: the start has enough to do.</summary>
    const double Later = 20;

    static readonly Dictionary<string, Lazy<SKImage>> pictures = [];

    public static void Register()
    {
        Paint("evening", Vista.Evening, 0);
        Paint("day", Vista.Day, Later);
        Art.Register("logo", (canvas, place, painter, art) => GoldenLetters.Draw(canvas, place, painter, art.Data));
    }

    /// <summary>Whoever shows it earlier gets it at once.</summary>
    static void Paint(string name, Vista.Mood mood, double seconds)
    {
        if (!pictures.ContainsKey(name))
        {
            var picture = pictures[name] = new(() =>
            {
                using var surface = SKSurface.Create(new SKImageInfo(Wide, High));
                Vista.Draw(surface.Canvas, SKRect.Create(Wide, High), mood);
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
