// Projects a vertex to the screen. Objects that are drawn twice must get exactly the same depth.
#include "eye.glsl"
uniform mat4 viewProjection;
invariant gl_Position;

#ifdef OUTLINE
uniform float outlineWidth;
#endif

// Sets the position of the vertex. For outlines, moves it outwards along its normal.
void put(vec3 at, vec3 normal)
{
    gl_Position = viewProjection * vec4(at, 1);
#ifdef OUTLINE
    // a little behind the object, or there would be lines between its own parts
    vec4 behind = viewProjection * vec4(at + normalize(at - eye) * 0.15, 1);
    vec2 way = (viewProjection * vec4(normal, 0)).xy;
    gl_Position.xy += way / max(length(way), 1e-5) * outlineWidth * gl_Position.w;
    gl_Position.z = behind.z / behind.w * gl_Position.w;
#endif
}
