#shader Lorvex/Marking fade
#property color _Color 1 1 1 1
#property float _Glossiness 0.25
#texture _MainTex
#include Lit
#include Paint
#include Weather

// Signs painted on vehicles by hand: the light falls on them as on the steel below.
#ifdef FRAGMENT
void surface(inout Surface s) {
    vec4 paint = painted(uv);
    s.albedo = paint.rgb;
    s.alpha = paint.a;
    s.smoothness = _Glossiness;
    weather(s, world, 0);
}
#endif
