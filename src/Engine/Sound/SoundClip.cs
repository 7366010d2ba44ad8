namespace Vexillora.Engine;

/// <summary>A sound file, with the volume that makes it as loud as the other sounds of the game.</summary>
public sealed record SoundClip(string File, float Volume = 1)
{
    public string Name => Path.GetFileNameWithoutExtension(File);
}
