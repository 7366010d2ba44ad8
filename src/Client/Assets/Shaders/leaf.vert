// Leaves and blades of grass are tiny, so their light is computed per vertex instead of per pixel.
#include "place.glsl"
layout(location = 0) in vec3 vertexAt;
layout(location = 1) in vec4 vertexNormal;
layout(location = 2) in vec4 vertexColour;
uniform mat4 model;
out vec3 colour;

#include "light.glsl"

void main()
{
    vec3 at = (model * vec4(vertexAt, 1)).xyz, n = normalize(mat3(model) * (vertexNormal.xyz * 2.0 - 1.0));
    put(at, n);
    float open = vertexColour.a, k = dot(n, keyDirection);
    vec3 paint = toLinear(vertexColour.rgb) * mix(vec3(0.40, 0.34, 0.38), vec3(1.0), smoothstep(0.05, 0.95, open));
    k = mix(k, abs(k) * 0.45 + 0.32, 0.55);                    // light shines through
    vec3 light = max(k, 0.0) * lit(at, n, 3.0) * keyLight * keyStrength + max(dot(n, vec3(0.865, 0.203, 0.458)), 0.0) * fillLight
        + mix(groundLight, skyLight, n.y * 0.5 + 0.5) * mix(0.35, 1.15, open) + vec3(0.12, 0.11, 0.10);
    colour = toScreen(inHaze(paint * light, at));
}
