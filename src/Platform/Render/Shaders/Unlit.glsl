#shader Unlit unlit
#property color _Color 1 1 1 1
#property float _Cutoff 0.5
#property vec4 _MainTex_ST 1 1 0 0
#texture _MainTex
#include Lit

#ifdef FRAGMENT
void surface(inout Surface s) {
    vec4 paint = _Color * color;
#ifdef HAS_MainTex
    paint *= texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw);
#endif
    s.albedo = paint.rgb;
    s.alpha = paint.a;
}
#endif
