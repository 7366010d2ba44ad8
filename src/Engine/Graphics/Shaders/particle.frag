in vec2 picture;
in vec4 colour;
uniform sampler2D sheet;
out vec4 result;
void main() { result = colour * texture(sheet, picture); }
