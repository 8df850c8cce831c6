#shader Lorvex/Whole shared
#property color _Color 1 1 1 1
#property float _Glossiness 0.5
#property float _Blood 0
#texture _MainTex
#texture _BumpMap
#include Lit
#include Paint
#include Grain
#include Stains

// A whole man on one picture, half as large on it as other cloth is on its own; his folds are on another.
#ifdef FRAGMENT
void surface(inout Surface s) {
    s.albedo = painted(uv).rgb;
    s.smoothness = _Glossiness;
#if defined(HAS_BumpMap) && !defined(PLAIN)
    s.normal = texture(_BumpMap, uv).xyz * 2 - 1;
    grain(s, uv * textureSize(_BumpMap, 0).xy, vec2(1), 0);
#endif
    soak(s, uv * 2);
}
#endif
