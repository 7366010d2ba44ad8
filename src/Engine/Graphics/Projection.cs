using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>Projection matrices with depths from -1 to 1, as OpenGL needs them; those of .NET run from 0 to 1.</summary>
public static class Projection
{
    /// <summary>Creates a perspective projection.</summary>
    /// <param name="fieldOfView">Vertical field of view, in radians.</param>
    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far)
    {
        var m = Matrix4x4.CreatePerspectiveFieldOfView(fieldOfView, aspect, near, far);
        m.M33 = (far + near) / (near - far);
        m.M43 = 2 * far * near / (near - far);
        return m;
    }

    public static Matrix4x4 Orthographic(float width, float height, float near, float far)
    {
        var m = Matrix4x4.CreateOrthographic(width, height, near, far);
        m.M33 = 2 / (near - far);
        m.M43 = (far + near) / (near - far);
        return m;
    }
}
