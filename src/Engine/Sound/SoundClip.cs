namespace Vexillora.Engine;

/// <summary>A sound file, with the volume at which it is as loud as the others.</summary>
public sealed record SoundClip(string File, float Volume = 1)
{
    public string Name => Path.GetFileNameWithoutExtension(File);
}
