// The finished picture, a little darker towards its edges.
in vec2 place;
uniform sampler2D picture;
uniform vec3 edgeTint;
uniform float edgeDepth;
out vec4 result;

void main()
{
    float edge = smoothstep(0.55, 1.55, length(place * vec2(1.0, 0.92)));
    result = vec4(texture(picture, place * 0.5 + 0.5).rgb * mix(vec3(1), edgeTint, edge * edgeDepth), 1);
}
