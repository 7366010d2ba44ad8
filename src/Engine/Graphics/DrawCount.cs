namespace Vexillora.Engine.Graphics;

/// <summary>Counts the draw calls and triangles of each 3D frame.</summary>
public static class DrawCount
{
    public static int Calls { get; private set; }
    public static int Triangles { get; private set; }

    public static void Restart() => (Calls, Triangles) = (0, 0);

    /// <summary>Counts one draw call and its triangles.</summary>
    internal static void Add(int triangles)
    {
        Calls++;
        Triangles += triangles;
    }
}
