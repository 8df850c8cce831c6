#shader Hidden/Finish screen
#texture _MainTex
#include Screen

#ifdef FRAGMENT
// keeps dark and middle tones as they are and rolls off what is brighter than the film can hold
vec3 film(vec3 light) {
    light *= Film.x;
    float most = max(light.r, max(light.g, light.b));
    const float knee = 0.6;
    if (most > knee) {
        float squeezed = 1 - (1 - knee) * (1 - knee) / (most + 1 - 2 * knee);
        light *= squeezed / most;
        // very bright colours turn white
        light = mix(light, vec3(squeezed), 1 - 1 / (0.12 * (most - squeezed) + 1));
    }
    return light;
}

vec4 pixel(vec2 at) {
    vec4 light = texture(_MainTex, at);
    return vec4(film(light.rgb), light.a);
}
#endif
