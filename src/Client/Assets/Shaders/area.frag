// An area of the map, in the colour of its owner.
#include "land.glsl"
uniform vec3 tint;               // the owner's colour
uniform vec4 mark;               // colour of the outline; alpha: its opacity
uniform float chosen;            // 1: the outline is broad and glows

// Direction to the nearest border.
vec2 towardsBorder(vec2 uv)
{
    vec2 texel = 1.5 / vec2(textureSize(distances, 0));
    vec2 away = vec2(texture(distances, uv + vec2(texel.x, 0)).r - texture(distances, uv - vec2(texel.x, 0)).r,
                     texture(distances, uv + vec2(0, texel.y)).r - texture(distances, uv - vec2(0, texel.y)).r);
    return -away / max(length(away), 1e-4);
}

void main()
{
    vec2 uv = table.xz / tableSize + 0.5;
    vec4 d = texture(distances, uv), grain = texture(paper, table.xz * 0.21), fine = texture(paper, table.xz * 0.83 + 0.37);
    float soft = fwidth(d.r);
    vec3 owner = pigment(tint), up = normalize(normal);
    if (kind.r < 0.5)            // the side of the area, which stands out from the table: layers of wood, painted at the top
    {
        float layers = 0.5 + 0.5 * sin(table.y * 75.0 + grain.r * 5.0);
        vec3 wood = mix(pigment(vec3(0.46, 0.31, 0.20)), pigment(vec3(0.66, 0.47, 0.30)), layers * 0.6 + fine.r * 0.4);
        wood = mix(wood, owner, smoothstep(0.20, 0.23, table.y) * 0.8);
        result = printed(inSun(wood, up, lit(at, up, 2.0), mix(0.35, 1.0, smoothstep(0.0, 0.25, at.y)), 0.0));
        return;
    }

    vec3 relief = vec3((grain.gb - 0.5) * -1.1 - (fine.gb - 0.5) * 0.35, 0).xzy;
    if (d.r < 0.052) relief = mix(relief, vec3(towardsBorder(uv) * 0.85, 0).xzy, 1.0 - smoothstep(0.008, 0.052, d.r));
    vec3 n = normalize(up + relief);

    // stronger colour along the border, lighter inland, like a hand-tinted atlas
    vec3 colour = owner * mix(1.12, 0.84, exp(-d.r * 8.0));
    colour = mix(colour, pigment(vec3(0.93, 0.84, 0.64)), 0.15 * smoothstep(0.05, 0.5, d.r));
    colour *= 1.0 + 0.30 * mark.a * (1.0 - 0.6 * chosen) * (1.0 - owner.g);
    colour *= (0.84 + 0.32 * grain.r) * (0.89 + 0.22 * fine.a);

    if (kind.g < 0.5)            // mountains: bare rock, then snow
    {
        float height = table.y - 0.24 + (fine.r - 0.5) * 0.12;
        colour = mix(colour, pigment(vec3(0.60, 0.54, 0.47)), smoothstep(0.04, 0.13, height) * 0.85);
        colour = mix(colour, pigment(vec3(0.97, 0.96, 0.93)), smoothstep(0.21, 0.25, height));
    }
    float water = 0.0;
    if (d.a < 0.05)              // a lake, and its shore
    {
        water = 1.0 - smoothstep(-0.006, 0.006, d.a);
        vec3 lake = mix(pigment(vec3(0.17, 0.42, 0.52)), pigment(vec3(0.42, 0.66, 0.70)), smoothstep(-0.12, 0.0, d.a));
        colour = mix(colour * mix(0.55, 1.0, smoothstep(0.0, 0.05, d.a)), lake, water);
        n = normalize(mix(n, vec3(0, 1, 0), water));
    }

    vec3 c = inSun(colour, n, lit(at, up, 2.0), mix(0.72, 1.0, smoothstep(0.0, 0.11, d.r)), 0.03 + water * 0.3);
    c = mix(c, pigment(vec3(0.16, 0.09, 0.06)), line(d.r, 0.011, soft) * 0.85);
    if (mark.a > 0.0)
    {
        float rim = line(abs(d.r - mix(0.05, 0.06, chosen)), mix(0.019, 0.030, chosen), soft);
        float halo = exp(-d.r * mix(22.0, 14.0, chosen)) * mix(0.20, 0.55, chosen);
        c = mix(c, pigment(mark.rgb) * 1.45, clamp(rim + halo, 0.0, 1.0) * mark.a);
    }
    result = printed(c);
}
