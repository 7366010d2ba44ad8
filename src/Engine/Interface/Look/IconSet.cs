using SkiaSharp;
using Svg.Skia;

namespace Vexillora.Engine;

/// <summary>The SVG icons in a folder and its subfolders. Each file is parsed only once.</summary>
public sealed class IconSet
{
    readonly Dictionary<string, string> files = [];
    readonly Dictionary<string, SKPicture?> pictures = [];

    public IconSet(string folder)
    {
        if (!Directory.Exists(folder)) return;
        foreach (var file in Directory.GetFiles(folder, "*.svg", SearchOption.AllDirectories))
            files[Path.GetRelativePath(folder, file)[..^4].Replace('\\', '/')] = file;
    }

    /// <summary>Names of all icons. Those in a subfolder contain its name, as in "flags/hu".</summary>
    public IEnumerable<string> Names => files.Keys.Order();

    public bool Has(string name) => files.ContainsKey(name);

    /// <summary>Returns an icon, or null if its file is missing or broken, which is reported once.</summary>
    public SKPicture? Get(string name)
    {
        if (pictures.TryGetValue(name, out var picture)) return picture;
        try
        {
            if (!files.TryGetValue(name, out var file)) throw new FileNotFoundException("there is no such icon");
            picture = new SKSvg().Load(file) ?? throw new FormatException("the file has no drawing");
        }
        catch (Exception e)
        {
            World.Report(e, $"icon {name}.svg");
        }
        return pictures[name] = picture;
    }

    /// <summary>Returns an icon as a square bitmap with straight (not premultiplied) alpha.</summary>
    public SKBitmap ToBitmap(string name, int size)
    {
        using var premultiplied = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(premultiplied))
        {
            canvas.Clear(SKColors.Transparent);
            Draw(canvas, name, SKRect.Create(size, size));
        }
        var straight = new SKBitmap(premultiplied.Info.WithAlphaType(SKAlphaType.Unpremul));
        using var pixels = straight.PeekPixels();
        using var image = SKImage.FromBitmap(premultiplied);
        image.ReadPixels(pixels);
        return straight;
    }

    /// <summary>
    /// Draws an icon as large as the rectangle allows. "flat" is a single colour for the whole icon, or null for its original colours.
    /// </summary>
    public void Draw(SKCanvas canvas, string name, SKRect r, SKColor? flat = null, float fade = 1)
    {
        if (name == "" || Get(name) is not { } picture) return;
        var box = picture.CullRect;
        var scale = Math.Min(r.Width / box.Width, r.Height / box.Height);
        canvas.Save();
        canvas.Translate(r.MidX - box.MidX * scale, r.MidY - box.MidY * scale);
        canvas.Scale(scale);
        if (flat is { } color)
        {
            using var filter = SKColorFilter.CreateBlendMode(color, SKBlendMode.SrcIn);
            using var paint = new SKPaint { ColorFilter = filter };
            canvas.DrawPicture(picture, paint);
        }
        else if (fade < 1)
        {
            using var paint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(255 * fade)) };
            canvas.DrawPicture(picture, paint);
        }
        else canvas.DrawPicture(picture);
        canvas.Restore();
    }
}
