// The ground of a battleground.
#include "place.glsl"
layout(location = 0) in vec3 vertexAt;
layout(location = 1) in vec3 vertexNormal;
uniform mat4 model;
out vec3 at;
out vec3 normal;
out vec2 plan;                   // position on the ground, in metres

void main()
{
    at = (model * vec4(vertexAt, 1)).xyz;
    normal = mat3(model) * vertexNormal;
    plan = vertexAt.xz;
    put(at, normal);
}
