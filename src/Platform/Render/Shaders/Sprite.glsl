#shader Sprite unlit fade twosided
#property color _Color 1 1 1 1
#property vec4 _MainTex_ST 1 1 0 0
#texture _MainTex
#include Lit
#include Paint

#ifdef FRAGMENT
void surface(inout Surface s) {
    vec4 paint = painted(uv * _MainTex_ST.xy + _MainTex_ST.zw);
    s.albedo = paint.rgb;
    s.alpha = paint.a;
}
#endif
