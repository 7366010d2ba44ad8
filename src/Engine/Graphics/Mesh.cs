using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>
/// A shape made of triangles. It is built anywhere, also beside the main thread and without a window, and goes to the
/// graphics card by itself when it is first drawn.
/// </summary>
public abstract class Mesh
{
    GpuMesh? onCard;
    (Vector3 Low, Vector3 High)? box;

    public abstract IReadOnlyList<int> Triangles { get; }
    public abstract int VertexCount { get; }
    public abstract Vector3 Point(int vertex);

    /// <summary>A ball that holds it all, to leave out what no camera sees.</summary>
    public (Vector3 Middle, float Radius) Around => Everywhere ? (Vector3.Zero, float.PositiveInfinity) : ((Box.Low + Box.High) / 2, Vector3.Distance(Box.Low, Box.High) / 2);

    /// <summary>The smallest upright box around it.</summary>
    public (Vector3 Low, Vector3 High) Box => box ??= FindBox();

    /// <summary>Grows whenever the content is replaced.</summary>
    internal int Version { get; private set; }

    internal GpuMesh OnCard => onCard ??= Upload();

    protected abstract GpuMesh Upload();
    protected abstract bool Everywhere { get; }

    /// <summary>For meshes that change after they were drawn.</summary>
    protected void Renew(Action<GpuMesh> replace)
    {
        box = null;
        Version++;
        if (onCard is not null) replace(onCard);
    }

    (Vector3, Vector3) FindBox()
    {
        if (Everywhere) return (new(float.NegativeInfinity), new(float.PositiveInfinity));
        if (VertexCount == 0) return default;
        Vector3 low = Point(0), high = low;
        for (var i = 1; i < VertexCount; i++)
        {
            low = Vector3.Min(low, Point(i));
            high = Vector3.Max(high, Point(i));
        }
        return (low, high);
    }
}

/// <param name="everywhere">Seen whichever way the camera looks, such as a sky.</param>
public sealed class Mesh<T>(T[] vertices, int[] triangles, bool everywhere = false) : Mesh where T : unmanaged, IVertex
{
    public T[] Vertices => vertices;
    public override int[] Triangles => triangles;
    public override int VertexCount => vertices.Length;
    public override Vector3 Point(int vertex) => vertices[vertex].Place;
    protected override bool Everywhere => everywhere;
    protected override GpuMesh Upload() => GpuMesh.From<T>(vertices, triangles);

    /// <summary>Takes new content, as flames and labels do from frame to frame.</summary>
    public void Replace(T[] newVertices, int[] newTriangles)
    {
        (vertices, triangles) = (newVertices, newTriangles);
        Renew(mesh => mesh.Replace<T>(vertices, triangles));
    }
}
