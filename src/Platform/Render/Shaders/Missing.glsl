#shader Hidden/Missing
#include Frame

#ifdef VERTEX
layout(location = 0) in vec3 position;
void main() {
    placeInstance();
    gl_Position = toClip(place(position));
}
#else
out vec4 result;
void main() { result = vec4(1, 0, 1, 1); }
#endif
