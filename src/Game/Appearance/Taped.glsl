#shader Lorvex/Taped shared switched
#property color _Color 1 1 1 1
#property float _Metallic 0
#property float _Glossiness 0.5
#property color _TapeColor 1 1 1 1
#property vec4 _TapeOn 0 0 0 0
#property float _Blood 0
#texture _MainTex
#texture _TapeMask
#include Lit
#include Paint
#include Grain
#include Stains

// Cloth with coloured tape around it: each channel of the mask is a strip that can be there or not.
#ifdef FRAGMENT
#if defined(HAS_MainTex) && !defined(PLAIN)
// Folds that the mesh is too coarse for: alpha says how high they lie, 0 to 1 are 12 dots of the picture.
vec3 folds(vec2 at) {
    vec2 next = 1 / vec2(textureSize(_MainTex, 0).xy);
    vec2 slope = texture(_MainTex, at).a - vec2(texture(_MainTex, at + vec2(next.x, 0)).a, texture(_MainTex, at + vec2(0, next.y)).a);
    // where one piece ends on another there is a step, no slope
    return normalize(vec3(clamp(slope, -0.09, 0.09), 1.0 / 12));
}
#endif

void surface(inout Surface s) {
    vec4 paint = painted(uv);
    s.albedo = paint.rgb;
    s.metallic = _Metallic;
    s.smoothness = _Glossiness;
#if defined(HAS_MainTex) && !defined(PLAIN)
    s.normal = folds(uv);
    // threads, from close by
    grain(s, uv * textureSize(_MainTex, 0).xy, vec2(1), 0);
#endif
#ifdef HAS_TapeMask
    if (_TapeOn != vec4(0)) {
        float tape = clamp(dot(texture(_TapeMask, uv), _TapeOn), 0, 1);
        // folds and dirt of the cloth still show through it a little
        float shade = clamp(dot(paint.rgb, vec3(0.3, 0.59, 0.11)) * 5, 0, 1);
        vec3 strip = mix(vec3(dot(_TapeColor.rgb, vec3(0.3, 0.6, 0.1))), _TapeColor.rgb, 0.86) * (0.3 + 0.34 * shade);
        // handled and rained on for weeks
        strip = mix(strip, vec3(0.13, 0.105, 0.08), 0.5 * smoothstep(0.35, 0.95, stains(uv, vec3(46, 150, 0), vec3(0.6, 0.4, 0))));
        s.albedo = mix(s.albedo, strip, tape);
        s.smoothness = mix(s.smoothness, 0.38, tape);
    }
#endif
    soak(s, uv);
}
#endif
