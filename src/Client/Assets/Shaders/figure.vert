// Skeletal animation of soldiers: each vertex follows up to four bones.
#include "place.glsl"
layout(location = 0) in vec3 vertexAt;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec4 vertexColour;
layout(location = 3) in vec4 vertexSurface;
layout(location = 4) in vec3 vertexFace;
layout(location = 5) in vec4 vertexBones;
layout(location = 6) in vec4 vertexWeights;
uniform vec4 bones[90];          // three rows of a matrix for each bone
uniform mat4 model;

#ifdef PER_VERTEX
#include "figure.glsl"
out vec3 seen;
#else
out vec3 at;
out vec3 normal;
out vec4 colour;
out vec4 surface;
out vec3 face;
out vec3 rest;
#endif

void main()
{
    int b = int(vertexBones[0] + 0.5) * 3;
    float w = vertexWeights[0];
    vec4 r0 = bones[b] * w, r1 = bones[b + 1] * w, r2 = bones[b + 2] * w;
    if (w < 0.999)
        for (int i = 1; i < 4; i++)
        {
            b = int(vertexBones[i] + 0.5) * 3;
            w = vertexWeights[i];
            r0 += bones[b] * w;
            r1 += bones[b + 1] * w;
            r2 += bones[b + 2] * w;
        }
    vec4 p = vec4(vertexAt, 1);
    vec3 there = (model * vec4(dot(r0, p), dot(r1, p), dot(r2, p), 1)).xyz;
    vec3 facing = mat3(model) * vec3(dot(r0.xyz, vertexNormal), dot(r1.xyz, vertexNormal), dot(r2.xyz, vertexNormal));
    put(there, facing);
#ifdef PER_VERTEX
    bool mailed = vertexFace.z < -0.5;
    seen = figureSeen(there, normalize(facing), toLinear(vertexColour.rgb) * (mailed ? 0.62 : 1.0), vertexColour.a, vertexSurface);
#else
    at = there;
    normal = facing;
    colour = vertexColour;
    surface = vertexSurface;
    face = vertexFace;
    rest = vertexAt;
#endif
}
