#include "place.glsl"
layout(location = 0) in vec3 vertexAt;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec2 vertexAlong;
layout(location = 3) in vec4 vertexColour;
layout(location = 4) in vec4 vertexSurface;
layout(location = 5) in vec4 vertexShade;
uniform mat4 model;
uniform float time;

#ifdef CORNERS
#include "solid.glsl"
out vec3 seen;
#else
out vec3 at;
out vec3 normal;
out vec2 along;
out vec4 colour;
out vec4 surface;
out vec4 shade;
flat out int pattern;
#endif

const int earth = 5, cloth = 6, flame = 10;

void main()
{
    vec3 p = vertexAt, n = vertexNormal;
    int kind = int(vertexSurface.w * 255.0 + 0.5);
    if (kind == cloth)        // waves from the pole on: along.x runs away from it, along.y is the size
    {
        float wave = vertexAlong.x * 6.0 - time * 5.0;
        p.z += sin(wave) * 0.20 * vertexAlong.x * vertexAlong.y;
        p.y -= vertexAlong.x * vertexAlong.x * 0.10 * vertexAlong.y;
        n = normalize(vec3(-cos(wave) * 0.9 * sign(n.z), 0.35, n.z));
    }
    else if (kind == flame)   // dances: along.x rises to the tip, along.y is the height
    {
        float sway = vertexAlong.x * vertexAlong.x * vertexAlong.y;
        p.x += sin(time * 6.0 + vertexAlong.x * 5.0 + vertexAt.z * 40.0) * 0.13 * sway;
        p.z += cos(time * 5.0 + vertexAlong.x * 4.0 + vertexAt.x * 30.0) * 0.10 * sway;
        p.y += sin(time * 9.0 + vertexAt.x * 50.0) * 0.06 * sway;
    }
    vec3 there = (model * vec4(p, 1)).xyz;
    vec3 facing = mat3(model) * n * inversesqrt(dot(model[0].xyz, model[0].xyz));
    put(there, facing);
#ifdef CORNERS
    facing = normalize(facing);   // the thing may be stretched
    if (kind == flame) seen = burning(vertexAlong.x, there, facing);
    else seen = solidSeen(there, facing, facing, tinted(toLinear(vertexColour.rgb), vertexColour.a), vertexSurface, vertexShade.x, vertexShade.y);
#else
    at = there;
    normal = facing;
    along = kind == earth && vertexNormal.y > 0.6 ? vertexAt.xz : vertexAlong;
    colour = vertexColour;
    surface = vertexSurface;
    shade = vertexShade;
    pattern = kind;
#endif
}
