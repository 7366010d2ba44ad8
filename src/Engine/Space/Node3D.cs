using System.Numerics;

namespace Vexillora.Engine;

/// <summary>
/// An object with a place in the 3D world, seen from its parent: x to the right, y up, z towards the viewer, in metres.
/// </summary>
public class Node3D : Node
{
    static long moves;

    Vector3 position;
    Quaternion rotation = Quaternion.Identity;
    Vector3 scale = Vector3.One;
    Matrix4x4 place;
    long placedIn = -1, placedFor = -1;
    uint? layer;

    public Node3D(string name = "") : base(name)
    {
    }

    public Vector3 Position { get => position; set => Move(ref position, value); }
    public Quaternion Rotation { get => rotation; set => Move(ref rotation, value); }
    public Vector3 Scale { get => scale; set => Move(ref scale, value); }

    /// <summary>The turn about the upright axis alone, in degrees; growing numbers turn to the left.</summary>
    public float Yaw
    {
        get
        {
            var ahead = Vector3.Transform(Vector3.UnitZ, rotation);
            return MathF.Atan2(ahead.X, ahead.Z) * 180 / MathF.PI;
        }
        set => Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, value * MathF.PI / 180);
    }

    /// <summary>Turns it about its own axes, in degrees.</summary>
    public void Turn(Vector3 degrees) => Rotation *= Angles.Quat(degrees);

    /// <summary>Cameras choose by layer what they see. A node without one of its own has its parent's.</summary>
    public uint Layer
    {
        get => layer ?? Above(Parent)?.Layer ?? Layers.Default;
        set
        {
            layer = value;
            moves++;
        }
    }

    /// <summary>Leads from its own space to the world's.</summary>
    public Matrix4x4 Place
    {
        get
        {
            var tree = World?.Version ?? -1;
            if (placedFor == moves && placedIn == tree && tree >= 0) return place;
            place = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(position);
            if (Above(Parent) is { } parent) place *= parent.Place;
            (placedFor, placedIn) = (moves, tree);
            return place;
        }
    }

    /// <summary>Where it stands in the world.</summary>
    public Vector3 WorldPosition
    {
        get => Place.Translation;
        set => Position = Above(Parent) is { } parent && Matrix4x4.Invert(parent.Place, out var back) ? Vector3.Transform(value, back) : value;
    }

    public Vector3 ToWorld(Vector3 point) => Vector3.Transform(point, Place);

    /// <summary>Nodes without a place may stand between: they hold things together, nothing more.</summary>
    static Node3D? Above(Node? node)
    {
        while (node is not null and not Node3D) node = node.Parent;
        return (Node3D?)node;
    }

    void Move<T>(ref T field, T value) where T : struct, IEquatable<T>
    {
        if (field.Equals(value)) return;
        field = value;
        moves++;
    }
}

/// <summary>Marks by which cameras choose; the game adds its own.</summary>
public static class Layers
{
    public const uint Default = 1, All = uint.MaxValue;
}
