using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Object in the 3D world. Its position is relative to its parent, in metres: x points right, y up, z towards the viewer.</summary>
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

    /// <summary>Rotation around the vertical axis in degrees; positive angles turn the node to the left. Setting it removes any other rotation.</summary>
    public float Yaw
    {
        get
        {
            var ahead = Vector3.Transform(Vector3.UnitZ, rotation);
            return MathF.Atan2(ahead.X, ahead.Z) * 180 / MathF.PI;
        }
        set => Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, value * MathF.PI / 180);
    }

    /// <summary>Rotates the node around its own axes, by angles in degrees.</summary>
    public void Rotate(Vector3 degrees) => Rotation *= Angles.Quat(degrees);

    /// <summary>Layer of the node, by which cameras choose what they draw. By default, the parent's layer.</summary>
    public uint Layer
    {
        get => layer ?? Above(Parent)?.Layer ?? Layers.Default;
        set
        {
            layer = value;
            moves++;
        }
    }

    /// <summary>Matrix from local to world coordinates.</summary>
    public Matrix4x4 WorldMatrix
    {
        get
        {
            var tree = World?.Version ?? -1;
            if (placedFor == moves && placedIn == tree && tree >= 0) return place;
            place = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(position);
            if (Above(Parent) is { } parent) place *= parent.WorldMatrix;
            (placedFor, placedIn) = (moves, tree);
            return place;
        }
    }

    public Vector3 WorldPosition
    {
        get => WorldMatrix.Translation;
        set => Position = Above(Parent) is { } parent && Matrix4x4.Invert(parent.WorldMatrix, out var back) ? Vector3.Transform(value, back) : value;
    }

    public Vector3 ToWorld(Vector3 point) => Vector3.Transform(point, WorldMatrix);

    /// <summary>Finds the nearest 3D object from this node upwards. Plain nodes, which only group others, are skipped.</summary>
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

/// <summary>Bit masks for <see cref="Node3D.Layer"/>. The game adds its own.</summary>
public static class Layers
{
    public const uint Default = 1, All = uint.MaxValue;
}
