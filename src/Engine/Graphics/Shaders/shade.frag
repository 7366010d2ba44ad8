// Shadows of moving objects on the still ground: what is already drawn is multiplied by alpha, then the colour is added.
in vec3 at;
in vec3 normal;
uniform vec3 shadeTint;
uniform float shadeDepth;
out vec4 result;

#include "light.glsl"

void main()
{
    vec3 n = normalize(normal);
    float shadow = (lit(at, n, 2.0) + lit(at, n, 5.0) + lit(at, n, 9.0)) / 3.0;
    float deep = (1.0 - shadow) * shadeDepth * clamp(dot(n, keyDirection) * 2.0, 0.0, 1.0);
    result = vec4(shadeTint * deep, 1.0 - deep);
}
