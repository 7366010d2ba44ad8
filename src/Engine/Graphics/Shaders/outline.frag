uniform vec4 outlineColour;
out vec4 result;
void main() { result = outlineColour; }
