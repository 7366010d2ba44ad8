// Keeps only the brightest parts of a view, which will glow.
in vec2 place;
uniform sampler2D picture;
uniform vec2 texel;
out vec4 result;

void main()
{
    vec2 uv = place * 0.5 + 0.5;
    vec3 c = vec3(0);
    for (int i = 0; i < 4; i++) c += texture(picture, uv + (vec2(i & 1, i >> 1) * 2.0 - 1.0) * texel).rgb * 0.25;
    result = vec4(c * smoothstep(0.86, 1.0, max(c.r, max(c.g, c.b))), 1);
}
