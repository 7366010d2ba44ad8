// Blurs a texture along its rows or columns.
in vec2 place;
uniform sampler2D picture;
uniform vec2 texel;              // size of a texel, along the row or the column
out vec4 result;

vec3 both(vec2 uv, float away) { return texture(picture, uv + texel * away).rgb + texture(picture, uv - texel * away).rgb; }

void main()
{
    vec2 uv = place * 0.5 + 0.5;
    result = vec4(texture(picture, uv).rgb * 0.1964 + both(uv, 1.41) * 0.2969 + both(uv, 3.29) * 0.0945 + both(uv, 5.18) * 0.0104, 1);
}
