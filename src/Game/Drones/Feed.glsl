#shader Hidden/Lorvex/DroneFeed
// 0 a clean picture, 1 nothing but snow
#property float _Lost 0
#property float _Seed 0
// 1 for the small camera that a racer has
#property float _Cheap 1
#texture _MainTex
#include Screen

// What a drone's camera sees, as it arrives at its pilot.
#ifdef FRAGMENT
float chance(vec2 at) {
    vec3 mixed = fract(vec3(at.xyx) * 0.1031);
    mixed += dot(mixed, mixed.yzx + 33.33);
    return fract((mixed.x + mixed.y) * mixed.z);
}

// A wide lens, pale colours that lag behind, and grain.
vec3 cheap(vec2 at, float moment) {
    // each as many pixels high as the others, or they would gather in bands
    float lines = ScreenSize.y / max(round(ScreenSize.y / 288), 2);
    const vec3 weight = vec3(0.3, 0.59, 0.11);
    vec2 off = at - 0.5;
    vec2 from = 0.5 + off * (0.87 + 0.26 * dot(off, off));
    vec3 seen = encoded(texture(_MainTex, from).rgb);
    vec3 tint = encoded(texture(_MainTex, from + vec2(0.0035, 0)).rgb);
    seen = vec3(dot(seen, weight)) + (tint - dot(tint, weight)) * 0.8;
    seen = (seen - 0.5) * 1.12 + 0.52;
    vec2 grain = floor(at * lines * vec2(ScreenSize.x / ScreenSize.y, 1));
    seen += (chance(grain + moment * 13) - 0.5) * 0.07;
    seen *= 0.93 + 0.07 * sin(at.y * lines * 6.2832);
    return seen * (1 - 0.9 * dot(off, off));
}

vec4 pixel(vec2 at) {
    const float flecks = 162;
    const int bars = 8;
    float moment = floor(_Seed * 24);
    vec3 seen = _Cheap > 0.5 ? cheap(at, moment) : encoded(texture(_MainTex, at).rgb);
    vec2 fleck = floor(at * flecks * vec2(ScreenSize.x / ScreenSize.y, 1));
    seen = mix(seen, vec3(chance(fleck + moment * 5)), min(1.1 * _Lost, 1));
    for (int i = 0; i < int(round(_Lost * bars)); i++) {
        float below = at.y - chance(vec2(i, moment));
        float high = 0.01 + 0.03 * chance(vec2(moment, i + 9));
        if (below > 0 && below < high) seen = mix(seen, vec3(1), 0.25 * _Lost);
    }
    return vec4(seen, 1);
}
#endif
