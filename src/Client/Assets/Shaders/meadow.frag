// The ground of a battleground: grass, and bare earth on trodden paths.
in vec3 at;
in vec3 normal;
in vec2 plan;
uniform sampler2D grassPaint;
uniform sampler2D earthPaint;
uniform sampler2D bareEarth;
out vec4 result;

#include "light.glsl"
#include "clouds.glsl"

void main()
{
    vec3 grass = texture(grassPaint, plan / 5.0).rgb;
    grass = mix(grass, texture(grassPaint, plan * mat2(0.8, 0.6, -0.6, 0.8) / 21.0).rgb, 0.45);
    grass *= mix(vec3(0.86, 0.94, 0.92), vec3(1.12, 1.05, 0.86), cloudy(plan * 0.33 + 3.0));
    vec3 earth = texture(earthPaint, plan / 4.0).rgb;
    float bare = texture(bareEarth, plan / 40.0 + vec2(0.5, 0.75)).r;
    bare = smoothstep(0.36, 0.62, bare + (cloudy(plan * 7.0) - 0.5) * 0.30 + (cloudy(plan * 19.0) - 0.5) * 0.16);
    vec3 paint = toLinear(mix(grass, earth, bare));
    vec3 n = normalize(normal), rough = normalize(n + vec3(cloudy(plan * 9.0) - 0.5, 0, cloudy(plan * 9.0 + 31.0) - 0.5) * 0.35);

    vec3 key = max(dot(rough, keyDirection), 0.0) * lit(at, n, 1.6) * keyLight * keyStrength;
    vec3 fill = max(dot(rough, vec3(0.865, 0.203, 0.458)), 0.0) * fillLight;
    vec3 around = mix(groundLight, skyLight, rough.y * 0.5 + 0.5) * 1.15;
    result = vec4(toScreen(inHaze(paint * (key + fill + around + vec3(0.12, 0.11, 0.10)), at)), 1.0);
}
