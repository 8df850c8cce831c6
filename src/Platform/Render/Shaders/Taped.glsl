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

// Cloth with coloured tape around it: each channel of the mask is a strip that can be there or not.
#ifdef FRAGMENT
float smudges(vec2 at) {
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, at - cell);
    vec4 corner = fract(sin(vec4(dot(cell, vec2(12.9898, 78.233)), dot(cell + vec2(1, 0), vec2(12.9898, 78.233)), dot(cell + vec2(0, 1), vec2(12.9898, 78.233)), dot(cell + 1.0, vec2(12.9898, 78.233)))) * 43758.5453);
    return mix(mix(corner.x, corner.y, part.x), mix(corner.z, corner.w, part.x), part.y);
}

void surface(inout Surface s) {
    vec4 paint = painted(uv);
    s.albedo = paint.rgb;
    s.metallic = _Metallic;
    s.smoothness = _Glossiness;
#ifdef HAS_TapeMask
    if (_TapeOn != vec4(0)) {
        float tape = clamp(dot(texture(_TapeMask, uv), _TapeOn), 0, 1);
        // folds and dirt of the cloth still show through it a little
        float shade = clamp(dot(paint.rgb, vec3(0.3, 0.59, 0.11)) * 5, 0, 1);
        vec3 strip = _TapeColor.rgb * (0.52 + 0.24 * shade);
        // handled and rained on for weeks
        strip = mix(strip, vec3(0.13, 0.105, 0.08), 0.42 * smoothstep(0.45, 0.95, 0.6 * smudges(uv * 46) + 0.4 * smudges(uv * 150)));
        s.albedo = mix(s.albedo, strip, tape);
        s.smoothness = mix(s.smoothness, 0.38, tape);
    }
#endif
    // soaked from inside: dark in the middle of each stain, thin at its edge
    if (_Blood > 0.0) {
        float soaked = 0.65 * smudges(uv * 7) + 0.25 * smudges(uv * 21 + 5.0) + 0.10 * smudges(uv * 70);
        float wet = smoothstep(0.0, 0.10, soaked - 1.0 + 0.56 * _Blood);
        s.albedo = mix(s.albedo, s.albedo * vec3(0.30, 0.07, 0.06) + vec3(0.020, 0.002, 0.0015), wet * 0.92);
        s.smoothness = mix(s.smoothness, 0.42, wet);
    }
}
#endif
