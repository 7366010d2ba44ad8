// Particles that face the camera, lie on the ground, or run along a path in the world.
layout(location = 0) in vec3 vertexCentre;
layout(location = 1) in vec3 vertexStrip;
layout(location = 2) in vec2 vertexOffset;
layout(location = 3) in vec2 vertexPicture;
layout(location = 4) in vec4 vertexColour;
layout(location = 5) in vec4 vertexFlags;
uniform mat4 viewProjection;
uniform vec3 eye;
uniform vec3 keyLight;
uniform vec3 skyLight;
out vec2 picture;
out vec4 colour;

void main()
{
    vec3 ahead = normalize(vertexCentre - eye), right = normalize(cross(ahead, vec3(0, 1, 0)));
    vec3 side = dot(vertexStrip, vertexStrip) > 0.0 ? normalize(cross(vertexStrip, ahead)) : right;
    vec3 at = vertexCentre + side * vertexOffset.x + cross(right, ahead) * vertexOffset.y;

    // Only about half of the light's colour is used, because strongly coloured dust would look like smoke.
    vec3 light = sqrt(min(keyLight * 0.30 + skyLight * 0.55, vec3(1)));
    light = mix(light, vec3(dot(light, vec3(1.0 / 3.0))), 0.45);
    vec3 c = vertexColour.rgb * mix(vec3(1), light, vertexFlags.y);
    colour = vec4(c * vertexColour.a, vertexColour.a * (1.0 - vertexFlags.x));
    picture = vertexPicture;
    gl_Position = viewProjection * vec4(at, 1);
}
