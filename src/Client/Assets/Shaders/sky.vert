layout(location = 0) in vec3 vertexAt;
uniform mat4 viewProjection;
uniform vec3 eye;
out vec3 ray;

void main()
{
    vec4 far = inverse(viewProjection) * vec4(vertexAt.xy, 1, 1);
    ray = far.xyz / far.w - eye;
    gl_Position = vec4(vertexAt.xy, 0.99999, 1);
}
