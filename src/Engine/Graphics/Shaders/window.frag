// Draws a finished view into the window, with a glow around bright parts and slightly darker edges.
in vec2 place;
uniform sampler2D picture;
uniform vec3 edgeTint;
uniform float edgeDepth;
#ifdef GLOW
uniform sampler2D glow;
uniform float glowing;
#endif
out vec4 result;

void main()
{
    vec2 uv = place * 0.5 + 0.5;
    vec3 c = texture(picture, uv).rgb;
#ifdef GLOW
    c = 1.0 - (1.0 - c) * (1.0 - min(texture(glow, uv).rgb * glowing, 0.9));
#endif
    float edge = smoothstep(0.55, 1.55, length(place * vec2(1.0, 0.92)));
    result = vec4(c * mix(vec3(1), edgeTint, edge * edgeDepth), 1);
}
