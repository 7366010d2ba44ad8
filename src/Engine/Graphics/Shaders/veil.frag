// Darkens a view: what is already drawn is multiplied by alpha, then the colour is added.
uniform float dim;
out vec4 result;
void main() { result = vec4(vec3(0.05, 0.06, 0.10) * dim, 1.0 - 0.48 * dim); }
