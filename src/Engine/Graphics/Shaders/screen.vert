layout(location = 0) in vec3 vertexAt;
out vec2 place;                  // -1 to 1

void main()
{
    place = vertexAt.xy;
    gl_Position = vec4(vertexAt.xy, 0.99999, 1);
}
