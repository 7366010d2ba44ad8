layout(location = 0) in vec3 vertexAt;
uniform vec3 shift;
out vec2 place;

void main()
{
    place = vertexAt.xy * 3.7;
    gl_Position = vec4(vertexAt + shift, 1);
}
