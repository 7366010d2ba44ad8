uniform vec3 eye;                // where the camera stands
