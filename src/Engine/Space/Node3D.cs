using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Object in the 3D world. Its position is relative to its parent, in metres: x points right, y up, z towards the viewer.</summary>
public class Node3D : Node
{
    static long transformVersion;

    Vector3 position;
    Quaternion rotation = Quaternion.Identity;
    Vector3 scale = Vector3.One;
    Matrix4x4 worldMatrix;
    long matrixTreeVersion = -1, matrixTransformVersion = -1;
    uint? layer;

    public Node3D(string name = "") : base(name)
    {
    }

    public Vector3 Position { get => position; set => SetTransform(ref position, value); }
    public Quaternion Rotation { get => rotation; set => SetTransform(ref rotation, value); }
    public Vector3 Scale { get => scale; set => SetTransform(ref scale, value); }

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
    public void Rotate(Vector3 degrees) => Rotation *= Angles.ToQuaternion(degrees);

    /// <summary>Layer of the node, by which cameras choose what they draw. By default, the parent's layer.</summary>
    public uint Layer
    {
        get => layer ?? FindNode3D(Parent)?.Layer ?? Layers.Default;
        set
        {
            layer = value;
            transformVersion++;
        }
    }

    /// <summary>Matrix from local to world coordinates.</summary>
    public Matrix4x4 WorldMatrix
    {
        get
        {
            var treeVersion = World?.Version ?? -1;
            if (matrixTransformVersion == transformVersion && matrixTreeVersion == treeVersion && treeVersion >= 0) return worldMatrix;
            worldMatrix = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(position);
            if (FindNode3D(Parent) is { } parent) worldMatrix *= parent.WorldMatrix;
            (matrixTransformVersion, matrixTreeVersion) = (transformVersion, treeVersion);
            return worldMatrix;
        }
    }

    public Vector3 WorldPosition
    {
        get => WorldMatrix.Translation;
        set => Position = FindNode3D(Parent) is { } parent && Matrix4x4.Invert(parent.WorldMatrix, out var inverse) ? Vector3.Transform(value, inverse) : value;
    }

    public Vector3 ToWorld(Vector3 point) => Vector3.Transform(point, WorldMatrix);

    /// <summary>Finds the nearest 3D object from this node upwards. Plain nodes, which only group others, are skipped.</summary>
    static Node3D? FindNode3D(Node? node)
    {
        while (node is not null and not Node3D) node = node.Parent;
        return (Node3D?)node;
    }

    void SetTransform<T>(ref T field, T value) where T : struct, IEquatable<T>
    {
        if (field.Equals(value)) return;
        field = value;
        transformVersion++;
    }
}

/// <summary>The engine's bit masks for <see cref="Node3D.Layer"/>. Games can use further bits.</summary>
public static class Layers
{
    public const uint Default = 1, All = uint.MaxValue;
}
