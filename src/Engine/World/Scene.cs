namespace Vexillora.Engine;

/// <summary>A loaded screen of the game. Its top-level nodes are the children of <see cref="Root"/>.</summary>
public sealed class Scene
{
    internal Scene(string name, World world)
    {
        Name = name;
        Root = new Node { World = world, Scene = this };
    }

    public string Name { get; }
    public Node Root { get; }

    /// <summary>Whether the scene is shown. A hidden scene keeps its state, such as texts, scroll positions and timed calls.</summary>
    public bool IsShown { get => Root.ActiveSelf; set => Root.SetActive(value); }
}

public enum SceneMode
{
    /// <summary>Replaces all other scenes, except for <see cref="World.PersistentScene"/>.</summary>
    Single,

    /// <summary>Adds the scene on top of the others. <see cref="World.ActiveScene"/> stays the same.</summary>
    OnTop,
}
