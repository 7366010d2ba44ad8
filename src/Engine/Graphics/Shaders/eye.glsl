uniform vec3 eye;                // position of the camera
