#shader Hidden/Lorvex/Bodycam screen
#property float _Strength 1
#property float _Ring 1
#texture _MainTex
#include Screen

// The small wide lens on a soldier's chest. LensBend.cs knows the same curve: signs stay on what they name.
#ifdef FRAGMENT
vec4 pixel(vec2 at) {
    float wide = ScreenSize.x / ScreenSize.y;
    vec2 off = at - 0.5;
    float away = (wide * wide * off.x * off.x + off.y * off.y) / (0.25 * wide * wide);
    vec2 from = 0.5 + off * (1 - 0.18 * _Strength * (1 - away));
    vec3 seen = texture(_MainTex, from).rgb;
    // cheap glass: colours part toward the rim, and the corners get less light
    vec2 part = off * away * 0.004 * _Ring;
    seen.r = texture(_MainTex, from + part).r;
    seen.b = texture(_MainTex, from - part).b;
    float dark = smoothstep(0.45, 1.34, away);
    // and where the glass ends there is its barrel
    vec2 inside = smoothstep(0.5, 0.5 - 3 * ScreenSize.w, abs(from - 0.5));
    return vec4(seen * (1 - 0.72 * _Ring * dark) * mix(1, inside.x * inside.y, step(0.001, _Ring)), 1);
}
#endif
