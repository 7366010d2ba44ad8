using System.Numerics;
using System.Runtime.CompilerServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Bounding boxes of the vertices that follow each bone. They tell which part of the screen a soldier covers in any pose.</summary>
sealed class BoneBounds
{
    static readonly ConditionalWeakTable<Mesh<FigureVertex>, BoneBounds> known = [];

    readonly (Vector3 Low, Vector3 High)?[] boxes = new (Vector3, Vector3)?[Skeleton.Count];

    BoneBounds(Mesh<FigureVertex> mesh)
    {
        foreach (var corner in mesh.Vertices)
            for (var i = 0; i < 4; i++)
            {
                if ((corner.Weights >> 8 * i & 255) == 0) continue;
                ref var box = ref boxes[corner.Bones >> 8 * i & 255];
                box = box is { } b ? (Vector3.Min(b.Low, corner.At), Vector3.Max(b.High, corner.At)) : (corner.At, corner.At);
            }
    }

    public static BoneBounds Of(Mesh<FigureVertex> mesh) => known.GetValue(mesh, static m => new(m));

    /// <summary>Returns the bounding box of the whole mesh after its bones have moved.</summary>
    public (Vector3 Low, Vector3 High) Transformed(ReadOnlySpan<Matrix4x4> bones)
    {
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        for (var bone = 0; bone < boxes.Length; bone++)
        {
            if (boxes[bone] is not { } box) continue;
            for (var corner = 0; corner < 8; corner++)
            {
                var x = (corner & 1) == 0 ? box.Low.X : box.High.X;
                var y = (corner & 2) == 0 ? box.Low.Y : box.High.Y;
                var z = (corner & 4) == 0 ? box.Low.Z : box.High.Z;
                var at = Vector3.Transform(new Vector3(x, y, z), bones[bone]);
                low = Vector3.Min(low, at);
                high = Vector3.Max(high, at);
            }
        }
        return (low, high);
    }
}
