// Final colour of a soldier's surface at one point.
#include "light.glsl"
#include "paint.glsl"

#ifdef FACE
const vec3 wash = vec3(0.66, 0.40, 0.34);
#else
const vec3 wash = vec3(0.36, 0.23, 0.24);
#endif

// surface: metal, gloss, ambient light that arrives, sharp edges.
vec3 figureSeen(vec3 at, vec3 n, vec3 paint, float glow, vec4 surface)
{
    vec3 v = normalize(eye - at);
    float shadow = dot(n, keyDirection) > -0.15 ? lit(at, n, 1.2) : 0.0;
    vec3 c = inLight(Paint(paint, surface.x, surface.y, surface.z, surface.w * 0.5 * surface.z, wash, vec3(0.20, 0.11, 0.08), 1.0), at, n, v, shadow, 0.0);
    c = mix(c, paint * 2.4 + 0.15 * max(dot(n, v), 0.0) * paint, glow);
    return toScreen(inHaze(c, at));
}
