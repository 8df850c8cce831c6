#shader Lorvex/BloodDrops fade twosided
#property color _Color 0.34 0.014 0.012 1
#texture _MainTex
#include Lit

// Wet drops: the picture's grey is how thick they are, and the thick ones are nearly black.
#ifdef FRAGMENT
void surface(inout Surface s) {
    vec4 drop = vec4(0.8, 0.8, 0.8, 1);
#ifdef HAS_MainTex
    drop = texture(_MainTex, uv);
    // the rim of a drop leans outwards, so something of it always catches the light
    float rim = 1 - smoothstep(0.25, 1, drop.a);
    vec2 slope = vec2(dFdx(drop.a), dFdy(drop.a));
    s.normal = normalize(vec3(-slope * rim * 4, 1));
#endif
    float thin = drop.r * drop.r;
    s.albedo = _Color.rgb * color.rgb * thin;
    s.alpha = drop.a * color.a * _Color.a;
    // it dries from the rim
    s.smoothness = mix(0.55, 0.88, color.a);
}
#endif
