// How something solid looks at one point, in the colours of the screen.
#include "light.glsl"
#include "paint.glsl"
uniform vec3 tint;
uniform float brightness;

// The share of the tint goes by how light the paint below is.
vec3 tinted(vec3 c, float share) { return mix(c, toLinear(tint) * (0.30 + 0.45 * c.r), share); }

// Facing: the normal without the relief of the pattern. Surface: metal, gloss, glow.
vec3 solidSeen(vec3 at, vec3 n, vec3 facing, vec3 paint, vec4 surface, float open, float edge)
{
    float shadow = dot(n, keyDirection) > -0.15 ? lit(at, facing, 2.6) : 0.0;
    Paint p = Paint(paint, surface.x, surface.y, smoothstep(0.05, 0.92, open), edge * 0.55, vec3(0.40, 0.29, 0.30), vec3(0.12, 0.08, 0.06), 0.0);
    vec3 seen = inLight(p, at, n, normalize(eye - at), shadow, 1.0);
    return toScreen(inHaze(mix(seen, paint * 2.2, surface.z) * brightness, at));
}
