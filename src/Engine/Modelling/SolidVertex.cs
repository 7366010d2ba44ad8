using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine.Modelling;

/// <summary>A corner of anything that keeps its shape: buildings, ground, tools.</summary>
[StructLayout(LayoutKind.Sequential)]
public record struct SolidVertex : IVertex
{
    public Vector3 At, Normal;

    /// <summary>Place on the pattern: around and up.</summary>
    public Vector2 Along;

    /// <summary>Red, green, blue and the share of the object's own tint.</summary>
    public uint Colour;

    /// <summary>Metal, gloss, glow and the number of the pattern.</summary>
    public uint Surface;

    /// <summary>How much sky it sees; how sharp the edge is; whether bevels shorten the normal and so tell edges themselves.</summary>
    public uint Shade;

    public static IReadOnlyList<VertexPart> Parts { get; } =
    [
        new(3, PartType.Float), new(3, PartType.Float), new(2, PartType.Float), new(4, PartType.Byte, true), new(4, PartType.Byte, true), new(4, PartType.Byte, true),
    ];

    public readonly Vector3 Place => At;
}

/// <summary>Four numbers from 0 to 1 in one: as much as colours need.</summary>
public static class Packed
{
    public static uint Four(float a, float b, float c, float d) => Byte(a) | Byte(b) << 8 | Byte(c) << 16 | Byte(d) << 24;
    public static uint Colour(Vector3 rgb, float alpha) => Four(rgb.X, rgb.Y, rgb.Z, alpha);
    public static float Part(uint packed, int index) => (packed >> index * 8 & 255) / 255f;

    /// <summary>A share of 1 in whole steps; several of them can be made to add up.</summary>
    public static uint Byte(float share) => (uint)(Math.Clamp(share, 0, 1) * 255 + .5f);
}
