#include "place.glsl"
layout(location = 0) in vec3 vertexAt;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec4 vertexKind;
uniform mat4 model;
out vec3 at;
out vec3 normal;
out vec3 table;                  // position on the map, before an area is lifted
out vec4 kind;

void main()
{
    at = (model * vec4(vertexAt, 1)).xyz;
    normal = vertexNormal;
    table = vertexAt;
    kind = vertexKind;
    put(at, normal);
}
