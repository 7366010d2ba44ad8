// Draws a texture of the window's size whose first row is the top one.
in vec2 place;
uniform sampler2D picture;
out vec4 result;

void main()
{
    result = texture(picture, place * vec2(0.5, -0.5) + 0.5);
}
