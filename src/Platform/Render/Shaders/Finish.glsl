#shader Hidden/Finish screen
#texture _MainTex
#include Screen
#include Film

#ifdef FRAGMENT
vec4 pixel(vec2 at) {
    vec4 light = texture(_MainTex, at);
    return vec4(film(light.rgb), light.a);
}
#endif
