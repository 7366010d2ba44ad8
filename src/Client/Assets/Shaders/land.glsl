// Shared by the shaders for the areas of the map (area.frag) and for the table around them (table.frag).
in vec3 at;
in vec3 normal;
in vec3 table;
in vec4 kind;
uniform sampler2D distances;     // distances to the next border, the outline of the playable land, the coast, and a lake or foreign border
uniform sampler2D paper;         // relief of the paper: height, slopes in x and z, fine fibres
uniform sampler2D ink;
out vec4 result;

#include "light.glsl"

const vec2 tableSize = vec2(16.6, 14.2);

vec3 pigment(vec3 c) { return c * c; }

// Draws an antialiased line at distance 0. "soft" is the change of the distance from one pixel to the next.
float line(float d, float width, float soft) { return 1.0 - smoothstep(width - soft * 0.5, width + soft * 0.9, d); }

vec3 inSun(vec3 colour, vec3 n, float shadow, float open, float gloss)
{
    float direct = max(dot(n, keyDirection), 0.0) * shadow;
    vec3 around = mix(groundLight, skyLight, n.y * 0.5 + 0.5) * open;
    vec3 c = colour * (keyLight * keyStrength * direct + around);
    if (gloss <= 0.0 || direct <= 0.001) return c;
    float shine = max(dot(n, normalize(keyDirection + normalize(eye - at))), 0.0);
    shine *= shine; shine *= shine; shine *= shine; shine *= shine; shine *= shine;
    return c + keyLight * shine * gloss;
}

// Tone mapping that looks like a printed map: soft highlights, warm lights, cool shadows.
vec4 printed(vec3 c)
{
    c *= 0.56;
    c = c * (1.0 + c * 0.35) / (1.0 + c * 0.62);
    c *= mix(vec3(0.95, 0.98, 1.07), vec3(1.03, 1.0, 0.94), smoothstep(0.0, 0.5, dot(c, vec3(0.2126, 0.7152, 0.0722))));
    c = sqrt(max(c, 0.0));
    return vec4(mix(c, c * c * (3.0 - 2.0 * c), 0.28), 1.0);
}
