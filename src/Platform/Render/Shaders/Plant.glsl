#shader Plant bent
#property color _Color 1 1 1 1
#property float _Cutoff 0.4
#property float _Sway 0.05
#property float _Through 0.6
// how much snow stays on it; 1: on the upper sides of what lies on the ground
#property float _Level 0.3
// metres from the eye at which none is left; 0: they are seen as far as one looks
#property float _Ends 0
#texture _MainTex
#include Lit
#include Weather
#include Thin

#define SNOW 0.1    // metres deep

// Leaves, twigs and grass: light shines through them and the wind moves them, more the higher they stand.
#ifdef VERTEX
void bend(inout vec3 world, inout vec3 normal) {
    vec3 foot = vec3(row0.w, row1.w, row2.w);
    float up = world.y - foot.y;
    float gust = sin(Film.y * 1.7 + foot.x * 0.13 + foot.z * 0.21) + 0.5 * sin(Film.y * 3.9 + foot.x * 0.9 + world.y * 0.8);
    // the feet of what is low are under the snow; plants need no second uv, so it tells how far they are out of it
    // and tips that would stick out by an inch lie below it too, not on it like crumbs
    world.y -= _LXWinter * (SNOW * clamp(2 - up, 0, 1) + 0.12 * smoothstep(0.24, 0.1, up));
    uv2 = vec2(up - SNOW, 0);
    world.xz += vec2(0.8, 0.45) * gust * _Sway * up * min(up, 4) * 0.25;
    if (_Ends > 0) {
        float lot = fract(foot.x * 7.31 + foot.z * 3.17);
        world = mix(foot, world, clamp((1 - 0.25 * lot - distance(foot, Eye.xyz) / _Ends) * 8, 0, 1));
    }
}
#else
void surface(inout Surface s) {
    vec4 paint = _Color * color;
#ifdef HAS_MainTex
    paint *= texture(_MainTex, uv);
    paint.a = thin(_MainTex, uv, paint.a);
#endif
    s.albedo = paint.rgb;
    // right before the eye of who lies down, a blade would be a plank across the view
    s.alpha = paint.a * smoothstep(0.3, 1, distance(world, Eye.xyz));
    s.smoothness = 0.08;
    s.through = vec3(_Through);
    // it stays in crowns, and is piled up around what stands in it
    float up = max(normalize(normalWorld).y, 0), level = _Level < 1 ? _Level : up * up;
    weather(s, world, level + _LXWinter * max(0.26 * smoothstep(0.6, 3, uv2.x * (0.3 + up)), smoothstep(0.04, 0, uv2.x)));
}
#endif
