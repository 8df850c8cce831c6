#shader Hidden/Lorvex/DroneFeed
// 0 a clean picture, 1 nothing but snow
#property float _Lost 0
#property float _Seed 0
// 1 for a camera whose picture comes as numbers: it freezes in blocks instead of snowing
#property float _Blocks 0
#texture _MainTex
#include Screen

// What a drone's small camera sees, as it arrives at its pilot.
#ifdef FRAGMENT
float chance(vec2 at) {
    vec3 mixed = fract(vec3(at.xyx) * 0.1031);
    mixed += dot(mixed, mixed.yzx + 33.33);
    return fract((mixed.x + mixed.y) * mixed.z);
}

vec4 pixel(vec2 at) {
    const float lines = 288;
    float wide = ScreenSize.x / ScreenSize.y;
    float moment = floor(_Seed * 24);
    vec2 off = at - 0.5;

    if (_Blocks > 0.5) {
        vec2 grid = vec2(floor(24 * wide), 24);
        vec2 block = floor(at * grid);
        float stuck = step(chance(block + floor(_Seed * 3) * 7), _Lost * 1.1);
        vec2 from = mix(at, (block + 0.5 + (fract(at * grid) - 0.5) * 0.25) / grid, stuck);
        from.x += stuck * (chance(block.yy + floor(_Seed * 3)) - 0.5) * 0.1 * _Lost;
        vec3 seen = encoded(texture(_MainTex, from).rgb);
        return vec4(seen * (1 - 0.8 * smoothstep(0.75, 1, _Lost)), 1);
    }

    // a wide and cheap lens
    vec2 from = 0.5 + off * (0.87 + 0.26 * dot(off, off));
    float line = floor(at.y * lines);
    // lines arrive late: each a little, and whole bands of them are torn aside
    float band = floor(at.y * 11 + chance(vec2(moment, 3)) * 5);
    float torn = step(1 - 0.6 * _Lost, chance(vec2(band, moment + 17)));
    from.x += (chance(vec2(line, moment)) - 0.5) * 0.03 * _Lost * _Lost
        + torn * (chance(vec2(band + 5, moment)) - 0.5) * 0.4 * _Lost;

    vec3 seen = encoded(texture(_MainTex, from).rgb);
    // colour is sent with fewer dots than light, and is the first to go
    vec3 tint = encoded(texture(_MainTex, from + vec2(0.0035, 0)).rgb);
    const vec3 weight = vec3(0.3, 0.59, 0.11);
    float light = dot(seen, weight);
    seen = vec3(light) + (tint - dot(tint, weight)) * 0.8 * (1 - smoothstep(0.2, 0.7, _Lost));
    seen = (seen - 0.5) * 1.12 + 0.52;

    // grain always; then short streaks of snow, more and more of them
    vec2 fleck = vec2(floor(at.x * lines * wide / 3 + chance(vec2(line, moment + 9)) * 5), line);
    float flake = chance(vec2(floor(at.x * lines * wide), line) + moment * 13);
    seen += (flake - 0.5) * 0.07;
    float snowing = step(1 - pow(_Lost, 1.4) * 1.05, chance(fleck + moment * 5));
    seen = mix(seen, vec3(flake * 0.9), max(snowing, _Lost * _Lost * 0.6));
    seen *= 0.93 + 0.07 * sin(at.y * lines * 6.2832);
    return vec4(seen * (1 - 0.9 * dot(off, off)), 1);
}
#endif
