#shader Lorvex/Taped shared switched
#property color _Color 1 1 1 1
#property float _Metallic 0
#property float _Glossiness 0.5
#property color _TapeColor 1 1 1 1
#property vec4 _TapeOn 0 0 0 0
#property float _Blood 0
// 1: a whole man is on one picture, all of him half as large as elsewhere, and his folds are on another
#property float _Whole 0
#texture _MainTex
#texture _TapeMask
#texture _BumpMap
#include Lit
#include Paint
#include Grain

// Cloth with coloured tape around it: each channel of the mask is a strip that can be there or not.
#ifdef FRAGMENT
float smudges(vec2 at) {
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, at - cell);
    // a lot for each of the four corners. Without sines: some drivers write them out each time
    vec4 x = fract((cell.x + vec4(0, 1, 0, 1)) * 0.1031), y = fract((cell.y + vec4(0, 0, 1, 1)) * 0.1031);
    vec4 mixed = x * (x + y + 66.66) + y * (x + 33.33);
    vec4 corner = fract((x + y + 2 * mixed) * (x + mixed));
    return mix(mix(corner.x, corner.y, part.x), mix(corner.z, corner.w, part.x), part.y);
}

// finer and coarser ones together
float stains(vec2 at, vec3 sizes, vec3 shares) {
#ifdef PLAIN
    return smudges(at * sizes.x);
#else
    return shares.x * smudges(at * sizes.x) + shares.y * smudges(at * sizes.y + 5) + shares.z * smudges(at * sizes.z);
#endif
}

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
#ifdef HAS_BumpMap
    if (_Whole > 0) s.normal = texture(_BumpMap, uv).xyz * 2 - 1;
    else
#endif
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
    // soaked from inside: dark in the middle of each stain, thin at its edge
    if (_Blood > 0.0) {
        float soaked = stains(uv * (1 + _Whole), vec3(7, 21, 70), vec3(0.65, 0.25, 0.1));
        float wet = smoothstep(0.0, 0.10, soaked - 1.0 + 0.56 * _Blood);
        s.albedo = mix(s.albedo, s.albedo * vec3(0.30, 0.07, 0.06) + vec3(0.020, 0.002, 0.0015), wet * 0.92);
        s.smoothness = mix(s.smoothness, 0.42, wet);
    }
}
#endif
