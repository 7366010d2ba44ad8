#include "place.glsl"
layout(location = 0) in vec3 vertexAt;
layout(location = 1) in vec2 vertexPicture;
uniform mat4 model;
out vec2 place;

void main()
{
    place = vertexPicture;
    put((model * vec4(vertexAt, 1)).xyz, vec3(0));
}
