#shader Hidden/Finish screen
#texture _MainTex
#include Screen
#include Film

#ifdef FRAGMENT
vec4 pixel(vec2 at) {
    vec4 light = texture(_MainTex, at);
    // at the edge of a thing before nothing, the nothing must not darken it
    if (light.a > 0.004 && light.a < 0.996) light.rgb /= light.a;
    return vec4(film(light.rgb), light.a);
}
#endif
