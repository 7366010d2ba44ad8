using System.Collections.Concurrent;
using SkiaSharp;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>The flat picture of a soldier by level and sex, where many are shown. In layouts it sits on a picture.</summary>
public sealed class SpriteSoldiers : Component
{
    static readonly ConcurrentDictionary<string, Task<SKImage?>> Pictures = new();

    public int level;
    public string gender = "male";

    /// <summary>The picture that it sets; the one it sits on unless told otherwise.</summary>
    public Picture? img;

    Task<SKImage?>? coming;

    /// <summary>The picture has been unpacked.</summary>
    public bool IsDrawn => coming is null;

    /// <summary>Any other word than "male" and "female" gives the first man.</summary>
    public void Draw(int level, string gender)
    {
        (this.level, this.gender) = (Math.Clamp(level, 1, 25), gender);
        coming = Get(LookNames.Level(gender is "male" or "female" ? this.level : 1, gender == "female"));
        Frame();
    }

    /// <summary>Pictures are unpacked beside the main thread.</summary>
    protected override void Frame()
    {
        if (coming is not { IsCompleted: true }) return;
        (img ?? (Picture)Node).Image = coming.Result;
        coming = null;
    }

    static Task<SKImage?> Get(string look) => Pictures.GetOrAdd(look, _ => Task.Run(() =>
    {
        using var file = SKImage.FromEncodedData(Assets3D.File("Soldiers", "Pictures", look + ".webp"));
        return file?.ToRasterImage(true);
    }));
}
