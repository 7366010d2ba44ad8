in vec2 place;
uniform sampler2D picture;
uniform vec4 tint;               // alpha: opacity of the whole texture
out vec4 result;

void main()
{
#ifdef FRONT
    if (!gl_FrontFacing) discard;
#endif
    result = texture(picture, place) * vec4(tint.rgb * tint.a, tint.a);
}
