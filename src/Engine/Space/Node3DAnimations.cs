using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Extension methods that animate 3D objects. Each returns its tween, which can then get an easing, a name or a delay.</summary>
public static class Node3DAnimations
{
    public static Tween MoveTo(this Node3D node, Vector3 position, double seconds) => Start(node, seconds, () =>
    {
        var from = node.Position;
        return t => node.Position = from + (position - from) * t;
    });

    public static Tween RotateTo(this Node3D node, Quaternion rotation, double seconds) => Start(node, seconds, () =>
    {
        var from = node.Rotation;
        return t => node.Rotation = Quaternion.Slerp(from, rotation, t);
    });

    /// <summary>Changes the model's colour (its shader value "tint") gradually.</summary>
    public static Tween TintTo(this Model3D model, Vector3 colour, double seconds) => Start(model, seconds, () =>
    {
        var from = model.Uniforms.Get("tint") is { } now ? new Vector3(now.X, now.Y, now.Z) : colour;
        return t => model.Uniforms.Set("tint", Vector3.Lerp(from, colour, t));
    });

    /// <summary>Shakes the node, less and less, and returns it to its original position.</summary>
    /// <param name="strength">Greatest distance along each axis, in metres.</param>
    /// <param name="waves">Number of movements to and fro.</param>
    public static Tween Shake(this Node3D node, float strength = .05f, double seconds = .5, float waves = 5)
    {
        Vector3 position = default;
        return (node.World ?? World.Current).Tweens.Shake(node, "place", seconds, () =>
        {
            var before = position = node.Position;
            return () => node.Position = before;
        }, t =>
        {
            var angle = t * waves * MathF.Tau;
            node.Position = position + strength * (1 - t) * new Vector3(MathF.Sin(angle), MathF.Sin(angle * 1.7f), MathF.Sin(angle * .6f));
        });
    }

    static Tween Start(Node3D node, double seconds, Func<Action<float>> begin) => (node.World ?? World.Current).Tweens.Start(node, new Tween(seconds, begin));
}
