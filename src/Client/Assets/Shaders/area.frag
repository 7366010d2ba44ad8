#include "land.glsl"
uniform vec3 tint;               // the owner's colour
uniform vec4 mark;               // colour of the line around it, alpha its strength
uniform float chosen;            // 1: a broad glowing line

void main()
{
    vec4 grain = texture(paper, table.xz * 0.21), fine = texture(paper, table.xz * 0.83 + 0.37);
    vec3 owner = pigment(tint), up = normalize(normal);
    if (kind.r < 0.5)            // the cut edge of the slab: layers of wood, painted at the top
    {
        float layers = 0.5 + 0.5 * sin(table.y * 75.0 + grain.r * 5.0);
        vec3 wood = mix(pigment(vec3(0.46, 0.31, 0.20)), pigment(vec3(0.66, 0.47, 0.30)), layers * 0.6 + fine.r * 0.4);
        wood = mix(wood, owner, smoothstep(0.20, 0.23, table.y) * 0.8);
        result = printed(inSun(wood, up, lit(at, up, 2.0), mix(0.35, 1.0, smoothstep(0.0, 0.25, at.y)), 0.0));
        return;
    }

    vec2 uv = table.xz / tableSize + 0.5, texel = 1.5 / vec2(textureSize(distances, 0));
    vec4 d = texture(distances, uv);
    vec2 away = vec2(texture(distances, uv + vec2(texel.x, 0)).r - texture(distances, uv - vec2(texel.x, 0)).r,
                     texture(distances, uv + vec2(0, texel.y)).r - texture(distances, uv - vec2(0, texel.y)).r);
    away = -away / max(length(away), 1e-4);
    float bevel = 1.0 - smoothstep(0.008, 0.052, d.r);
    vec2 relief = (grain.gb - 0.5) * 1.1 + (fine.gb - 0.5) * 0.35;
    vec3 n = normalize(up + vec3(away * bevel * 0.85 - relief * (1.0 - bevel), 0).xzy);

    // stronger colour along the border, lighter inland, like a hand-tinted atlas
    vec3 colour = owner * mix(1.12, 0.84, exp(-d.r * 8.0));
    colour = mix(colour, pigment(vec3(0.93, 0.84, 0.64)), 0.15 * smoothstep(0.05, 0.5, d.r));
    colour *= 1.0 + 0.30 * mark.a * (1.0 - 0.6 * chosen) * (1.0 - owner.g);
    colour *= (0.84 + 0.32 * grain.r) * (0.89 + 0.22 * fine.a);

    // mountains: bare rock, then snow
    float mountain = 1.0 - kind.g, height = table.y - 0.24 + (fine.r - 0.5) * 0.12;
    colour = mix(colour, pigment(vec3(0.60, 0.54, 0.47)), smoothstep(0.04, 0.13, height) * 0.85 * mountain);
    colour = mix(colour, pigment(vec3(0.97, 0.96, 0.93)), smoothstep(0.21, 0.25, height) * mountain);

    float water = 1.0 - smoothstep(-0.006, 0.006, d.a);
    vec3 lake = mix(pigment(vec3(0.17, 0.42, 0.52)), pigment(vec3(0.42, 0.66, 0.70)), smoothstep(-0.12, 0.0, d.a));
    colour = mix(colour, colour * 0.55, (1.0 - smoothstep(0.0, 0.05, d.a)) * (1.0 - water));
    colour = mix(colour, lake, water);
    n = normalize(mix(n, vec3(0, 1, 0), water));

    vec3 c = inSun(colour, n, lit(at, up, 2.0), mix(0.72, 1.0, smoothstep(0.0, 0.11, d.r)), 0.03 + water * 0.3);
    c = mix(c, pigment(vec3(0.16, 0.09, 0.06)), line(d.r, 0.011) * 0.85);
    float rim = line(abs(d.r - mix(0.05, 0.06, chosen)), mix(0.019, 0.030, chosen));
    float halo = exp(-d.r * mix(22.0, 14.0, chosen)) * mix(0.20, 0.55, chosen);
    c = mix(c, pigment(mark.rgb) * 1.45, clamp(rim + halo, 0.0, 1.0) * mark.a);
    result = printed(c);
}
