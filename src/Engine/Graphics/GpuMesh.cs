using System.Numerics;

namespace Vexillora.Engine.Graphics;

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
    readonly uint array;
    readonly uint[] buffers = new uint[2];
    uint indexType;
    int indexSize;

    GpuMesh()
    {
        uint id;
        Gl.GenVertexArrays(1, &id);
        array = id;
        fixed (uint* first = buffers) Gl.GenBuffers(2, first);
    }

    /// <summary>Number of indices to draw: three for each triangle.</summary>
    public int Count { get; private set; }

    public static GpuMesh From<T>(ReadOnlySpan<T> vertices, ReadOnlySpan<int> triangles) where T : unmanaged, IVertex
    {
        var mesh = new GpuMesh();
        mesh.Fill(vertices, triangles);
        uint place = 0;
        nint offset = 0;
        foreach (var part in T.Attributes)
        {
            Gl.EnableVertexAttribArray(place);
            Gl.VertexAttribPointer(place++, part.Count, (uint)part.Type, (byte)(part.Normalized ? 1 : 0), sizeof(T), offset);
            offset += part.Count * (part.Type == ComponentType.Float ? 4 : 1);
        }
        if (offset != sizeof(T)) throw new InvalidOperationException($"{typeof(T).Name} is {sizeof(T)} bytes long, but its parts are {offset}.");
        Gl.BindVertexArray(0);
        return mesh;
    }

    /// <summary>Replaces the content, for shapes that change every frame. The vertices must be of the same type as before.</summary>
    public void Replace<T>(ReadOnlySpan<T> vertices, ReadOnlySpan<int> triangles) where T : unmanaged, IVertex
    {
        Fill(vertices, triangles, Gl.StreamDraw);
        Gl.BindVertexArray(0);
    }

    public void Draw() => Draw(0, Count);

    public void Draw(int from, int corners)
    {
        if (corners == 0) return;
        Gl.BindVertexArray(array);
        Gl.DrawElements(Gl.Triangles, corners, indexType, from * indexSize);
        DrawCount.Add(corners / 3);
    }

    public void Dispose()
    {
        Release();
        GC.SuppressFinalize(this);
    }

    ~GpuMesh() => Release();

    void Release()
    {
        GpuDeletionQueue.Add(GpuObjectKind.VertexArray, array);
        foreach (var buffer in buffers) GpuDeletionQueue.Add(GpuObjectKind.Buffer, buffer);
    }

    void Fill<T>(ReadOnlySpan<T> vertices, ReadOnlySpan<int> triangles, uint use = Gl.StaticDraw) where T : unmanaged
    {
        Count = triangles.Length;
        Gl.BindVertexArray(array);
        Gl.BindBuffer(Gl.ArrayBuffer, buffers[0]);
        fixed (T* first = vertices) Gl.BufferData(Gl.ArrayBuffer, (nint)vertices.Length * sizeof(T), first, use);
        Gl.BindBuffer(Gl.ElementArrayBuffer, buffers[1]);
        if (vertices.Length <= ushort.MaxValue + 1)
        {
            (indexType, indexSize) = (Gl.UnsignedShort, 2);
            var small = new ushort[triangles.Length];
            for (var i = 0; i < small.Length; i++) small[i] = (ushort)triangles[i];
            fixed (ushort* first = small) Gl.BufferData(Gl.ElementArrayBuffer, (nint)small.Length * 2, first, use);
        }
        else
        {
            (indexType, indexSize) = (Gl.UnsignedInt, 4);
            fixed (int* first = triangles) Gl.BufferData(Gl.ElementArrayBuffer, (nint)triangles.Length * 4, first, use);
        }
    }
}
