using System.Numerics;

namespace Vexillora.Client.Modes.Islands;

/// <summary>Blends the light of two times of day.</summary>
static class LightingBlend
{
    static readonly HashSet<string> numbers = ["hazeDensity", "lamps", "edgeDepth", "glowing", "contrast", "shadeDepth", "exposure", "cover"];

    public static LightingSettings Between(LightingSettings from, LightingSettings to, float fraction)
    {
        if (fraction is 0 or 1) return fraction == 0 ? from : to;
        var now = new LightingSettings { KeyLightDirection = Turn(from.KeyLightDirection, to.KeyLightDirection) };
        foreach (var name in from.Uniforms.Names)
        {
            if (from.Uniforms.Get(name) is not { } a || to.Uniforms.Get(name) is not { } b) continue;
            var value = Vector4.Lerp(a, b, fraction);
            if (numbers.Contains(name)) now.Uniforms.Set(name, value.X);
            else if (name is "keyDirection" or "sunSpot") now.Uniforms.Set(name, Turn(new(a.X, a.Y, a.Z), new(b.X, b.Y, b.Z)));
            else now.Uniforms.Set(name, new Vector3(value.X, value.Y, value.Z));
        }
        return now;

        Vector3 Turn(Vector3 a, Vector3 b) => Vector3.Normalize(Vector3.Lerp(a, b, fraction));
    }
}
