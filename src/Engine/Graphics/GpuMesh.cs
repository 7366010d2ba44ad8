using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>Number type of the components of a <see cref="VertexAttribute"/>.</summary>
public enum ComponentType : uint { Byte = Gl.UnsignedByte, Float = Gl.Float }

/// <summary>Vertex attribute: number and type of its components, and whether bytes are normalised to the range 0 to 1.</summary>
public readonly record struct VertexAttribute(int Count, ComponentType Type, bool Normalized = false);

/// <summary>A vertex type that describes its own attributes. Shaders read them from location 0 on.</summary>
public interface IVertex
{
    static abstract IReadOnlyList<VertexAttribute> Attributes { get; }
    Vector3 Position { get; }
}

/// <summary>Vertices and triangles on the graphics card.</summary>
public sealed unsafe class GpuMesh : IDisposable
{
    readonly uint vertexArray;

    /// <summary>OpenGL ids of the vertex buffer and the index buffer.</summary>
    readonly uint[] buffers = new uint[2];
    uint indexType;
    int indexSize;

    GpuMesh()
    {
        uint id;
        Gl.GenVertexArrays(1, &id);
        vertexArray = id;
        fixed (uint* first = buffers) Gl.GenBuffers(2, first);
    }

    /// <summary>Number of indices to draw: three for each triangle.</summary>
    public int IndexCount { get; private set; }

    public static GpuMesh From<T>(ReadOnlySpan<T> vertices, ReadOnlySpan<int> triangles) where T : unmanaged, IVertex
    {
        var mesh = new GpuMesh();
        mesh.Fill(vertices, triangles);
        uint location = 0;
        nint offset = 0;
        foreach (var attribute in T.Attributes)
        {
            Gl.EnableVertexAttribArray(location);
            Gl.VertexAttribPointer(location++, attribute.Count, (uint)attribute.Type, (byte)(attribute.Normalized ? 1 : 0), sizeof(T), offset);
            offset += attribute.Count * (attribute.Type == ComponentType.Float ? 4 : 1);
        }
        if (offset != sizeof(T)) throw new InvalidOperationException($"{typeof(T).Name} is {sizeof(T)} bytes long, but its attributes have {offset} bytes.");
        Gl.BindVertexArray(0);
        return mesh;
    }

    /// <summary>Replaces the content, for shapes that change every frame. The vertices must be of the same type as before.</summary>
    public void Replace<T>(ReadOnlySpan<T> vertices, ReadOnlySpan<int> triangles) where T : unmanaged, IVertex
    {
        Fill(vertices, triangles, Gl.StreamDraw);
        Gl.BindVertexArray(0);
    }

    public void Draw() => Draw(0, IndexCount);

    public void Draw(int firstIndex, int indexCount)
    {
        if (indexCount == 0) return;
        Gl.BindVertexArray(vertexArray);
        Gl.DrawElements(Gl.Triangles, indexCount, indexType, firstIndex * indexSize);
        DrawCount.Add(indexCount / 3);
    }

    public void Dispose()
    {
        Release();
        GC.SuppressFinalize(this);
    }

    ~GpuMesh() => Release();

    void Release()
    {
        GpuDeletionQueue.Add(GpuObjectKind.VertexArray, vertexArray);
        foreach (var buffer in buffers) GpuDeletionQueue.Add(GpuObjectKind.Buffer, buffer);
    }

    void Fill<T>(ReadOnlySpan<T> vertices, ReadOnlySpan<int> triangles, uint use = Gl.StaticDraw) where T : unmanaged
    {
        IndexCount = triangles.Length;
        Gl.BindVertexArray(vertexArray);
        Gl.BindBuffer(Gl.ArrayBuffer, buffers[0]);
        fixed (T* first = vertices) Gl.BufferData(Gl.ArrayBuffer, (nint)vertices.Length * sizeof(T), first, use);
        Gl.BindBuffer(Gl.ElementArrayBuffer, buffers[1]);
        if (vertices.Length <= ushort.MaxValue + 1)
        {
            (indexType, indexSize) = (Gl.UnsignedShort, 2);
            var shortIndices = new ushort[triangles.Length];
            for (var i = 0; i < shortIndices.Length; i++) shortIndices[i] = (ushort)triangles[i];
            fixed (ushort* first = shortIndices) Gl.BufferData(Gl.ElementArrayBuffer, (nint)shortIndices.Length * 2, first, use);
        }
        else
        {
            (indexType, indexSize) = (Gl.UnsignedInt, 4);
            fixed (int* first = triangles) Gl.BufferData(Gl.ElementArrayBuffer, (nint)triangles.Length * 4, first, use);
        }
    }
}
