namespace Vexillora.Engine;

/// <summary>A loaded screen. Everything at its top level stands below Root.</summary>
public sealed class Scene
{
    internal Scene(string name, World world)
    {
        Name = name;
        Root = new Node { World = world, Scene = this };
    }

    public string Name { get; }
    public Node Root { get; }

    /// <summary>Switched off, a scene keeps everything as it was: texts, scroll positions, waiting calls.</summary>
    public bool Shown { get => Root.ActiveSelf; set => Root.SetActive(value); }
}

public enum SceneMode
{
    /// <summary>Replaces all others.</summary>
    Single,

    /// <summary>Lies on top; the scene underneath stays the active one.</summary>
    OnTop,
}
