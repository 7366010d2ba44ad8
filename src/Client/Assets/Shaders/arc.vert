// Bright trail behind a fast sword.
layout(location = 0) in vec3 vertexAt;
layout(location = 1) in vec4 vertexColour;
uniform mat4 viewProjection;
out vec4 colour;

void main()
{
    colour = vertexColour;
    gl_Position = viewProjection * vec4(vertexAt, 1);
}
