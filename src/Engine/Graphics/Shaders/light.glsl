// Lighting of all surfaces. The values come from the lighting settings of the scene (class LightingSettings).
#include "eye.glsl"
uniform vec3 keyDirection;       // towards the main light, which casts the shadows
uniform vec3 keyLight;
uniform float keyStrength;
uniform vec3 fillLight;
uniform vec3 skyLight;
uniform vec3 groundLight;
uniform vec3 rimLight;
uniform vec3 hazeColour;
uniform vec3 hazeGlow;
uniform float hazeDensity;
uniform vec3 sunSpot;            // towards the sun
uniform float exposure;
uniform float contrast;

#ifdef SHADOWS
uniform sampler2DShadow shadowMap;
uniform mat4 lightProjection;
uniform float shadowSize;
uniform float shadowBias;        // how much nearer to the light an object must be to cast a shadow

// Fraction of the main light that arrives at a point; the edge of a shadow is about twice "blur" texels wide.
float lit(vec3 p, vec3 n, float blur)
{
    vec3 c = (lightProjection * vec4(p + n * 0.014, 1)).xyz * 0.5 + 0.5;
    c.z -= shadowBias;
    if (any(lessThan(c, vec3(0))) || any(greaterThan(c, vec3(1)))) return 1.0;
    vec2 e = vec2(blur, blur * 0.35) / shadowSize, w = vec2(-e.y, e.x);
    float sum = texture(shadowMap, c + vec3(e, 0)) + texture(shadowMap, c - vec3(e, 0)) + texture(shadowMap, c + vec3(w, 0)) + texture(shadowMap, c - vec3(w, 0));
    if (sum < 0.01 || sum > 3.99) return sum * 0.25;          // all the same: no edge of a shadow here
    e = vec2(e.x - e.y, e.x + e.y) * 0.42;
    w = vec2(-e.y, e.x);
    sum += texture(shadowMap, c + vec3(e, 0)) + texture(shadowMap, c - vec3(e, 0)) + texture(shadowMap, c + vec3(w, 0)) + texture(shadowMap, c - vec3(w, 0));
    return sum * 0.125;
}
#else
float lit(vec3 p, vec3 n, float blur) { return 1.0; }
#endif

vec3 toLinear(vec3 c) { return c * c * (c * 0.305 + 0.695); }

// Gives distant surfaces the colour of the haze, which is warmer towards the sun.
vec3 inHaze(vec3 c, vec3 p)
{
    vec3 way = p - eye;
    float far = length(way), thick = 1.0 - exp(-max(far - 7.0, 0.0) * hazeDensity);
    float towards = pow(max(dot(way / far, sunSpot), 0.0), 5.0);
    return mix(c, mix(hazeColour, hazeGlow, towards), thick);
}

// Tone mapping and contrast. Done for each surface rather than the finished view, so that the smoothing of edges mixes final colours.
vec3 toScreen(vec3 c)
{
    c *= exposure;
    c = c * (2.51 * c + 0.03) / (c * (2.43 * c + 0.59) + 0.14);
    c = pow(clamp(c, 0.0, 1.0), vec3(0.4545));
    return mix(c, c * c * (3.0 - 2.0 * c), contrast);
}
