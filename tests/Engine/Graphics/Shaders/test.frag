in vec2 place;
uniform sampler2D stripes;
out vec4 result;

void main()
{
    result = vec4(texture(stripes, place).rgb, .5);
}
