// One triangle over the whole picture; the shader says what each pixel becomes.
#include Frame

#ifdef VERTEX
out vec2 uv;
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1);
    uv = corner * 0.5 + 0.5;
    // as far away as can be: a sky lies behind everything
#ifdef LOG_DEPTH
    gl_Position = vec4(corner, -1, 1);
#else
    gl_Position = vec4(corner, 0, 1);
#endif
}
#else
in vec2 uv;
out vec4 result;
vec4 pixel(vec2 at);
#ifdef REPLACED
vec3 seenSky(vec3 light);
#endif
void main() {
    result = pixel(uv);
#ifdef REPLACED
    result.rgb = seenSky(result.rgb);
#endif
#ifdef IS_SCREEN
    result.rgb = encoded(result.rgb);
#endif
}
#endif
