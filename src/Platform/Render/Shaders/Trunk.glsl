#shader Lorvex/Trunk bent
#property color _Color 1 1 1 1
#property float _Glossiness 0.08
#texture _MainTex
#include Lit
#include Weather

// Bare trunks: from far away thinner than a pixel, they would break into dots. Corners know how thick they are there (r, metres),
// and how much of their wood is torn and bare (g).
#ifdef VERTEX
void bend(inout vec3 world, inout vec3 normal) {
    float thick = color.r, least = pixelAt(world) * 0.6;
    // a trunk stays a pixel wide; twigs that are much thinner go
    world += normalize(normal) * (thick < 0.08 && thick < least * 0.4 ? -thick : max(least - thick, 0));
}
#else
void surface(inout Surface s) {
    s.albedo = _Color.rgb;
#ifdef HAS_MainTex
    // what is pale stands out
    vec3 bark = texture(_MainTex, uv).rgb;
    vec2 grain = 1.5 / vec2(textureSize(_MainTex, 0));
    s.normal = normalize(vec3(bark.g - texture(_MainTex, uv + vec2(grain.x, 0)).g,
        bark.g - texture(_MainTex, uv + vec2(0, grain.y)).g, 0.16));
    s.albedo *= bark;
#endif
    s.albedo = mix(s.albedo, vec3(0.32, 0.22, 0.125) * (0.55 + 0.45 * fract(uv.x * 23)), color.g);
    s.smoothness = _Glossiness;
    float level = max(normalize(normalWorld).y, 0);
    weather(s, world, level * level);
}
#endif
