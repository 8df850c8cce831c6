#shader Standard shared
#property color _Color 1 1 1 1
#property float _Metallic 0
#property float _Glossiness 0.5
#property float _BumpScale 1
#property float _OcclusionStrength 1
#property float _Cutoff 0.5
#property color _EmissionColor 0 0 0 1
#property vec4 _MainTex_ST 1 1 0 0
// 1: it stands in the rain
#property float _Outdoors 0
// how fine its grain is across and along, where its picture repeats; 0 0: none
#property vec4 _Grain 0 0 0 0
#texture _MainTex
#texture _BumpMap
#texture _MetallicGlossMap
#texture _OcclusionMap
#texture _EmissionMap
#include Lit
#include Paint
#include Grain
#include Weather

#ifdef FRAGMENT
void surface(inout Surface s) {
    vec2 at = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    vec4 paint = painted(at);
    s.albedo = paint.rgb;
    s.alpha = paint.a;
    s.metallic = _Metallic;
    s.smoothness = _Glossiness;
    s.emission = _EmissionColor.rgb;
#ifdef HAS_BumpMap
    s.normal = texture(_BumpMap, at).xyz * 2 - 1;
    s.normal.xy *= _BumpScale;
#endif
#ifdef HAS_MetallicGlossMap
    vec4 metal = texture(_MetallicGlossMap, at);
    s.metallic = metal.r;
    s.smoothness = metal.a * _Glossiness;
#endif
#ifdef HAS_OcclusionMap
    s.occlusion = mix(1, texture(_OcclusionMap, at).g, _OcclusionStrength);
#endif
#ifdef HAS_EmissionMap
    s.emission *= texture(_EmissionMap, at).rgb;
#endif
#ifdef HAS_MainTex
    if (_Grain.x > 0) grain(s, at * textureSize(_MainTex, 0).xy, _Grain.xy, 0);
#endif
    // water runs down walls as well; snow doesn't stay on them
    if (_Outdoors > 0) weather(s, world, mix(_LXWinter > 0 ? 0 : 0.3, 1, max(normalize(normalWorld).y, 0)));
}
#endif
