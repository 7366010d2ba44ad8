namespace Vexillora.Engine.Graphics;

/// <summary>How much the 3D picture asks of the graphics card, counted from frame to frame.</summary>
public static class DrawCount
{
    public static int Calls { get; private set; }
    public static int Triangles { get; private set; }

    public static void Restart() => (Calls, Triangles) = (0, 0);

    internal static void Add(int triangles)
    {
        Calls++;
        Triangles += triangles;
    }
}
