// The table around the playable land of the map: sea, foreign land, and wood beside the map.
#include "land.glsl"
uniform float parchment;         // style of the map: 0 sea chart, 1 parchment

vec3 sea(float coast, float soft, vec4 grain, float drawn)
{
    float depth = smoothstep(0.0, 1.35, coast);
    vec3 c = mix(pigment(vec3(0.48, 0.76, 0.74)), pigment(vec3(0.16, 0.46, 0.56)), sqrt(depth));
    c = mix(c, pigment(vec3(0.10, 0.34, 0.46)), smoothstep(0.55, 1.0, depth));
    c *= 0.90 + 0.22 * grain.r;
    if (coast < 0.9)             // lines along the coast, as on old sea charts
    {
        float wobble = (grain.r - 0.5) * 0.10;
        for (int i = 0; i < 4; i++)
        {
            float away = 0.085 + float(i * i) * 0.045 + float(i) * 0.075;
            c = mix(c, pigment(vec3(0.86, 0.95, 0.90)), line(abs(coast + wobble * float(i + 1) * 0.35 - away), 0.009, soft) * (0.62 - 0.15 * float(i)));
        }
        c = mix(c, vec3(0.85, 0.93, 0.88), (1.0 - smoothstep(0.0, 0.045, coast + wobble * 0.2)) * 0.75);
    }
    return mix(c, pigment(vec3(0.80, 0.92, 0.88)), drawn * 0.30);
}

vec3 paperSea(float coast, float soft, vec4 grain, float drawn)
{
    vec3 c = mix(pigment(vec3(0.66, 0.74, 0.66)), pigment(vec3(0.86, 0.78, 0.60)), smoothstep(0.0, 0.9, coast));
    c *= 0.90 + 0.2 * grain.r;
    if (coast < 0.4)
        for (int i = 0; i < 4; i++) c = mix(c, pigment(vec3(0.38, 0.34, 0.28)), line(abs(coast - 0.07 - float(i) * 0.075), 0.006, soft) * (0.55 - 0.12 * float(i)));
    return mix(c, pigment(vec3(0.36, 0.24, 0.15)), drawn * 0.5);
}

vec3 abroad(vec4 d, float soft, vec4 grain, float drawn)
{
    vec3 c = mix(pigment(vec3(0.74, 0.73, 0.60)), pigment(vec3(0.88, 0.80, 0.63)), parchment) * (0.86 + 0.30 * grain.r);
    if (d.b > -0.6) c = mix(c, c * vec3(0.62, 0.55, 0.45), exp(min(d.b, 0.0) * 9.0) * 0.8);  // darker towards the shore
    if (d.a < 0.3) c = mix(c, pigment(vec3(0.36, 0.24, 0.15)), line(d.a, 0.008, soft) * 0.55 + exp(-max(d.a, 0.0) * 16.0) * 0.14);
    return mix(c, pigment(vec3(0.34, 0.23, 0.14)), drawn * 0.38);
}

// Wood of the table, which very wide windows show beside the map.
vec3 wood(vec4 grain)
{
    float plank = table.z * 0.9 + 0.07 * sin(table.x * 0.8), gap = abs(fract(plank) - 0.5);
    vec3 c = mix(pigment(vec3(0.30, 0.19, 0.12)), pigment(vec3(0.42, 0.27, 0.17)), grain.r);
    return c * (0.85 + 0.2 * fract(sin(floor(plank + 0.5) * 12.9) * 43.7)) * mix(0.4, 1.0, smoothstep(0.0, 0.03, 0.5 - gap));
}

void main()
{
    vec2 uv = table.xz / tableSize + 0.5;
    vec4 d = texture(distances, uv), grain = texture(paper, table.xz * 0.13), along = texture(paper, vec2(table.x * 0.05, table.z * 0.8));
    float drawn = texture(ink, uv).r, softCoast = fwidth(d.b), softLine = fwidth(d.a);

    float shore = smoothstep(-0.006, 0.006, d.b);
    vec3 c = vec3(0);
    if (shore < 1.0) c = abroad(d, softLine, grain, drawn);
    if (shore > 0.0) c = mix(c, parchment > 0.5 ? paperSea(d.b, softCoast, grain, drawn) : sea(d.b, softCoast, grain, drawn), shore);
    c = mix(c, pigment(vec3(0.26, 0.18, 0.12)), line(abs(d.b), 0.009, softCoast) * 0.7);

    float open = mix(0.35, 1.0, smoothstep(-0.02, 0.34, d.g));                              // the raised land darkens the table around it
    vec3 n = normalize(vec3((grain.gb - 0.5) * 0.55, 1.0).xzy);
    // shadows of castles and towns fade out beside the land, because long ones would look like stains
    float shadow = d.g < 0.5 ? mix(lit(at, vec3(0, 1, 0), 2.0), 1.0, smoothstep(0.12, 0.5, d.g)) : 1.0;
    float beyond = abs(table.x) - 8.2 + (grain.r - 0.5) * 0.04;
    if (beyond > -0.12) c = mix(c * mix(1.0, 0.75, smoothstep(-0.12, 0.0, beyond)), wood(along) * mix(0.35, 1.0, smoothstep(0.0, 0.35, beyond)), smoothstep(-0.006, 0.006, beyond));
    result = printed(inSun(c, n, shadow, open, 0.0) * mix(0.82, 1.0, open));
}
