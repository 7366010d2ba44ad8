using System.Numerics;

namespace Vexillora.Engine;

public static class Angles
{
    /// <summary>Creates a rotation from three angles in degrees: x leans forward, y turns left, z rolls.</summary>
    public static Quaternion ToQuaternion(Vector3 degrees) =>
        Quaternion.CreateFromAxisAngle(Vector3.UnitY, degrees.Y * MathF.PI / 180) *
        Quaternion.CreateFromAxisAngle(Vector3.UnitX, degrees.X * MathF.PI / 180) *
        Quaternion.CreateFromAxisAngle(Vector3.UnitZ, degrees.Z * MathF.PI / 180);
}
