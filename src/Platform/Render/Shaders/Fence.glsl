#shader Lorvex/Fence shared bent
#property color _Color 1 1 1 1
#property float _Glossiness 0.5
// metres from one picket to the next, how wide and how thick they are
#property vec4 _Pickets 0.15 0.1 0.02 0
#texture _MainTex
#texture _BumpMap
#include Lit
#include Paint

// Pickets in a row along x, without alpha; rails and posts have it. Seen lengthwise, the lit and the dark sides of pickets are
// thinner than a pixel, which would show now the one, now the other: there each side gets the sun that both have on average.
#ifdef VERTEX
void bend(inout vec3 world, inout vec3 normal) {
    vec3 along = normalize(vec3(row0.x, 0, row2.x)), across = vec3(-along.z, 0, along.x), toEye = normalize(Eye.xyz - world);
    along *= sign(dot(along, toEye));
    across *= sign(dot(across, toEye));
    // how many dots are drawn from one picket to the next; who flies over them sees them apart
    float aslant = max(dot(across, toEye), 1e-4), apart = _Pickets.x * max(aslant, toEye.y * toEye.y);
    float thin = (1 - color.a) * smoothstep(3, 1.5, apart / pixelAt(world) * sqrt(max(FogReach.w, 1)));
    own.yw = vec2(0, 1);
    if (thin == 0) return;
    // each hides a part of the next one's narrow side
    vec2 seen = vec2(min(_Pickets.z * dot(along, toEye), (_Pickets.x - _Pickets.y) * aslant), _Pickets.y * aslant);
    vec2 lit = max(vec2(dot(along, SunDirection.xyz), dot(across, SunDirection.xyz)), 0);
    float here = max(dot(normalize(normal), SunDirection.xyz), 0), most = max(lit.x, lit.y);
    if (most > here) normal = lit.x > lit.y ? along : across;
    own.yw = vec2(0.2 * thin, mix(here, dot(lit, seen) / (seen.x + seen.y), thin) / max(max(most, here), 1e-4));
}
#else
void surface(inout Surface s) {
    s.albedo = painted(uv).rgb;
#ifdef HAS_BumpMap
    s.normal = texture(_BumpMap, uv).xyz * 2 - 1;
#endif
    s.smoothness = _Glossiness;
    s.airy = own.y;
    s.reached = own.w;
}
#endif
