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

// Fire at one point, from 0 at its foot to 1 at its tip: white-hot at the heart, red at the tips.
vec3 burning(float t, vec3 at, vec3 n)
{
    t += 0.30 * (1.0 - max(dot(n, normalize(eye - at)), 0.0));
    vec3 fire = mix(vec3(1.00, 0.86, 0.42), vec3(1.00, 0.52, 0.10), smoothstep(0.10, 0.55, t));
    return mix(fire, vec3(0.92, 0.22, 0.06), smoothstep(0.50, 1.05, t));
}
