#shader Worn shared
#property color _Color 1 1 1 1
#property float _Metallic 0
#property float _Glossiness 0.5
#property float _BumpScale 1
#property color _Bare 0.62 0.6 0.57 1
#property float _BareMetallic 1
#property float _BareGlossiness 0.62
#property float _Wear 1
#property color _Dirt 0.33 0.28 0.21 1
#property float _Dirtiness 0.5
// 1: rain and snow reach what lies open to the sky
#property float _Outdoors 0
// how much of the snow stays: none on what is used
#property float _Snow 1
// how light it is where no sky is seen; how much each share of it adds, up to which share, and beyond that
#property vec4 _Daylight 0 1 1 0
// how fine its grain is across and along, and how little of it there is
#property vec4 _Grain 1 1 0 0
#texture _MainTex
#texture _BumpMap
#texture _WearMap
#texture _BareMap
#include Lit
#include Grain
#include Weather

// A finish that repeats, and over it a map of the thing's own: red where edges are rubbed bare, green how much sky a place sees, blue
// where dirt settled.
#ifdef FRAGMENT
void surface(inout Surface s) {
    vec4 finish = vec4(0.5);
#ifdef HAS_MainTex
    finish = texture(_MainTex, uv);
#endif
    vec3 own = vec3(0, 1, 0);
#ifdef HAS_WearMap
    own = texture(_WearMap, uv2).rgb;
#endif
    // what a floor throws back to its ceiling stands in the ceiling's corners, as what their alpha lacks
    float light = min(_Daylight.x + _Daylight.y * min(own.g, _Daylight.z) + _Daylight.w * own.g + _Outdoors * (1 - color.a), 1);
    s.albedo = _Color.rgb * color.rgb * finish.rgb * 2;
    s.metallic = _Metallic;
    s.smoothness = _Glossiness;
#ifdef HAS_BumpMap
    vec4 bump = texture(_BumpMap, uv);
    s.normal = bump.xyz * 2 - 1;
    s.normal.xy *= _BumpScale;
    // some also tell by their alpha where it shines
    if (bump.a < 0.999) s.smoothness *= 0.6 + 0.8 * bump.a;
#endif
    // the finish goes where hands and gear rub, first from its high grain
    float bare = smoothstep(0.42, 0.62, own.r * _Wear + (finish.a - 0.5) * 0.55);
    vec3 under = _Bare.rgb * (0.6 + 0.8 * finish.a);
#ifdef HAS_BareMap
    // a coat as thick as plaster ends in an edge that throws a shadow
    under = _Bare.rgb * texture(_BareMap, uv).rgb * 2 * (1 - 0.6 * smoothstep(1, 0.6, bare));
    s.normal = normalize(mix(s.normal, vec3(0, 0, 1), bare * 0.5));
#endif
    s.albedo = mix(s.albedo, under, bare);
    s.metallic = mix(s.metallic, _BareMetallic, bare);
    s.smoothness = mix(s.smoothness, _BareGlossiness, bare);

    float dirt = smoothstep(0.3, 1.0, own.b + (finish.a - 0.5) * 0.5) * _Dirtiness;
    s.albedo = mix(s.albedo, _Dirt.rgb, dirt);
#ifdef HAS_MainTex
    grain(s, uv * textureSize(_MainTex, 0).xy, _Grain.xy, _Grain.z);
#endif
    s.metallic *= 1 - dirt;
    s.smoothness *= 1 - dirt * 0.8;

    s.albedo *= 0.55 + 0.45 * light;
    // eyes get used to a room
    s.occlusion = light * (1 + 0.7 * _Outdoors * smoothstep(0.45, 0.2, own.g));
    float open = _Outdoors * smoothstep(0.3, 0.6, own.g);
    float level = max(normalize(normalWorld).y, 0) * open;
    if (open > 0) soak(s, level);
    if (level * _Snow * _LXWinter * _LXSnow > 0) bury(s, fallen(world, level * _Snow));
}
#endif
