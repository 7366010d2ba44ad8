using System.Collections.Concurrent;
using SkiaSharp;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Shows a soldier as a flat image, for pages with many soldiers. In layouts it is put on a picture element.</summary>
public sealed class SpriteSoldiers : Component
{
    static readonly ConcurrentDictionary<string, Task<SKImage?>> Pictures = new();

    public int level;
    public string gender = "male";

    /// <summary>Picture element that shows the soldier; by default the element that has this component.</summary>
    public Picture? img;

    Task<SKImage?>? loading;

    /// <summary>Whether the soldier's image has finished loading. Also true before the first call of <see cref="Draw"/>.</summary>
    public bool IsDrawn => loading is null;

    /// <summary>Shows the soldier of a level. If the gender is neither "male" nor "female", it is the man of level 1.</summary>
    public void Draw(int level, string gender)
    {
        (this.level, this.gender) = (Math.Clamp(level, 1, 25), gender);
        loading = Get(LookNames.Level(gender is "male" or "female" ? this.level : 1, gender == "female"));
        Frame();
    }

    /// <summary>Shows the image as soon as it has been decoded in the background.</summary>
    protected override void Frame()
    {
        if (loading is not { IsCompleted: true }) return;
        (img ?? (Picture)Node).Image = loading.Result;
        loading = null;
    }

    static Task<SKImage?> Get(string look) => Pictures.GetOrAdd(look, _ => Task.Run(() =>
    {
        using var file = SKImage.FromEncodedData(Assets3D.File("Soldiers", "Pictures", look + ".webp"));
        return file?.ToRasterImage(true);
    }));
}
