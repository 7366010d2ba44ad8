using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>A triangle mesh. It can be created on any thread and without a window, and is uploaded to the graphics card when it is first drawn.</summary>
public abstract class Mesh
{
    GpuMesh? gpuMesh;
    bool freesVertices;
    (Vector3 Low, Vector3 High)? box;

    public abstract IReadOnlyList<int> Triangles { get; }
    public abstract int VertexCount { get; }

    /// <summary>Number of indices to draw: three for each triangle.</summary>
    public abstract int IndexCount { get; }

    public abstract Vector3 GetPosition(int vertex);

    /// <summary>Bounding sphere, by which objects outside a camera's view are skipped.</summary>
    public (Vector3 Middle, float Radius) BoundingSphere => IsAlwaysVisible ? (Vector3.Zero, float.PositiveInfinity) : SphereAround(BoundingBox);

    internal static (Vector3 Middle, float Radius) SphereAround((Vector3 Low, Vector3 High) box) =>
        ((box.Low + box.High) / 2, Vector3.Distance(box.Low, box.High) / 2);

    /// <summary>Axis-aligned bounding box.</summary>
    public (Vector3 Low, Vector3 High) BoundingBox => box ??= FindBox();

    /// <summary>Increases whenever the content is replaced.</summary>
    internal int Version { get; private set; }

    /// <summary>
    /// Allows freeing the vertices of these meshes after the upload to the graphics card, and returns the meshes. Not for meshes that are clicked or
    /// changed later.
    /// </summary>
    public static T[] FreeAfterUpload<T>(params T[] meshes) where T : Mesh
    {
        foreach (var mesh in meshes) mesh.freesVertices = true;
        return meshes;
    }

    internal GpuMesh OnGpu
    {
        get
        {
            if (gpuMesh is not null) return gpuMesh;
            gpuMesh = Upload();
            if (!freesVertices) return gpuMesh;
            box ??= FindBox();
            FreeVertices();
            return gpuMesh;
        }
    }

    /// <summary>Uploads the mesh to the graphics card if necessary. Returns false if the frame's time limit was reached.</summary>
    internal bool TryUpload(FrameBudget budget)
    {
        if (gpuMesh is not null) return true;
        _ = OnGpu;
        return !budget.IsOver;
    }

    protected abstract GpuMesh Upload();
    protected abstract void FreeVertices();
    protected abstract bool IsAlwaysVisible { get; }

    /// <summary>
    /// Records that the content was replaced, and runs an action that also replaces the mesh's copy on the graphics card, if there is one.
    /// </summary>
    protected void UpdateGpuMesh(Action<GpuMesh> replace)
    {
        box = null;
        Version++;
        if (gpuMesh is not null) replace(gpuMesh);
    }

    (Vector3, Vector3) FindBox()
    {
        if (IsAlwaysVisible) return (new(float.NegativeInfinity), new(float.PositiveInfinity));
        if (VertexCount == 0) return default;
        Vector3 low = GetPosition(0), high = low;
        for (var i = 1; i < VertexCount; i++)
        {
            low = Vector3.Min(low, GetPosition(i));
            high = Vector3.Max(high, GetPosition(i));
        }
        return (low, high);
    }
}

/// <summary>A triangle mesh with vertices of a certain type.</summary>
/// <param name="isAlwaysVisible">Whether the mesh is in view wherever the camera looks, like a sky.</param>
public sealed class Mesh<T>(T[] vertices, int[] triangles, bool isAlwaysVisible = false) : Mesh where T : unmanaged, IVertex
{
    T[]? vertices = vertices;
    int[]? triangles = triangles;
    int vertexCount = vertices.Length, indexCount = triangles.Length;

    /// <summary>Vertices of the mesh. Throws an exception if they were freed after the upload to the graphics card (see FreeAfterUpload).</summary>
    public T[] Vertices => vertices ?? throw VerticesFreed;

    public override int[] Triangles => triangles ?? throw VerticesFreed;
    public override int VertexCount => vertexCount;
    public override int IndexCount => indexCount;
    public override Vector3 GetPosition(int vertex) => Vertices[vertex].Position;
    protected override bool IsAlwaysVisible => isAlwaysVisible;
    protected override GpuMesh Upload() => GpuMesh.From<T>(Vertices, Triangles);
    protected override void FreeVertices() => (vertices, triangles) = (null, null);

    static InvalidOperationException VerticesFreed => new("The vertices of this mesh were freed after the upload to the graphics card.");

    /// <summary>Replaces all vertices and triangles, as particle effects do in each frame.</summary>
    public void Replace(T[] newVertices, int[] newTriangles)
    {
        vertices = newVertices;
        triangles = newTriangles;
        vertexCount = newVertices.Length;
        indexCount = newTriangles.Length;
        UpdateGpuMesh(mesh => mesh.Replace<T>(newVertices, newTriangles));
    }
}
