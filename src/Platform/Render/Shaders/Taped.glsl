#shader Lorvex/Taped worn
#property color _Color 1 1 1 1
#property float _Metallic 0
#property float _Glossiness 0.5
#property color _TapeColor 1 1 1 1
#property vec4 _TapeOn 0 0 0 0
#texture _MainTex
#texture _TapeMask
#include Lit
#include Paint

// Cloth with coloured tape around it: each channel of the mask is a strip that can be there or not.
#ifdef FRAGMENT
void surface(inout Surface s) {
    vec4 paint = painted(uv);
    s.albedo = paint.rgb;
    s.metallic = _Metallic;
    s.smoothness = _Glossiness;
#ifdef HAS_TapeMask
    float tape = clamp(dot(texture(_TapeMask, uv), _TapeOn), 0, 1);
    // folds and dirt of the cloth still show through it a little
    float shade = clamp(dot(paint.rgb, vec3(0.3, 0.59, 0.11)) * 5, 0, 1);
    s.albedo = mix(s.albedo, _TapeColor.rgb * (0.78 + 0.22 * shade), tape);
    s.smoothness = mix(s.smoothness, 0.45, tape);
#endif
}
#endif
