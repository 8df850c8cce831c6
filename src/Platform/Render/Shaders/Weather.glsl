// Rain and snow on what lies under the open sky. 1 on level ground, 0 on walls.
#global _LXWet
#global _LXSnow
#global _LXWinter rare
#global _LXRain

// Snow as the wind has left it: how much of a place it covers, its colour there and which way it slopes.
struct Snow {
    float cover;
    vec3 color;
    vec2 slope;
};

Snow fallen(vec3 at, float level) {
    vec2 on = at.xz + at.y * vec2(0.7, 0.4);
    // pushed to and fro, or one would see from the air that it repeats
    vec2 wide = texture(Noise, on * 0.11 + 2 * sin(on.yx * 0.021)).xy;
    // low drifts, longer across a wind that came from one side all winter; and the crust that breaks underfoot
    vec2 blown = texture(Noise, vec2(dot(on, vec2(0.8, 0.6)), 0.6 * dot(on, vec2(-0.6, 0.8))) * 0.33 + wide * 0.1).yz;
#ifdef PLAIN
    vec2 crust = vec2(0.5);
#else
    vec2 crust = texture(Noise, on * 2.6).wz;
#endif
    float cover = smoothstep(0.1, 0.4, _LXWinter * _LXSnow * 2.5 * level - wide.x * 0.48 - blown.x * 0.24 - crust.x * 0.08);
    return Snow(cover, vec3(0.35, 0.37, 0.405) * (0.6 + 0.32 * wide.y + 0.14 * blown.x + 0.08 * blown.y + 0.22 * crust.x),
        (wide - 0.5) * 0.4 + (blown.x - 0.5) * vec2(0.8, 0.6) * 0.5 + (blown.y - 0.5) * 0.2 + (crust - 0.5) * 0.45);
}

void bury(inout Surface s, Snow snow) {
    s.albedo = mix(s.albedo, snow.color, snow.cover);
    s.normal = normalize(mix(s.normal, vec3(snow.slope, 1), snow.cover));
    s.smoothness = mix(s.smoothness, 0.35, snow.cover);
    s.metallic *= 1 - snow.cover;
}

void soak(inout Surface s, float level) {
    float wet = _LXWet * (0.35 + 0.65 * level);
    s.albedo *= mix(1, 0.55, wet);
    s.smoothness = mix(s.smoothness, max(s.smoothness, 0.42), wet * level);
}

void weather(inout Surface s, vec3 at, float level) {
    soak(s, level);
    if (_LXWinter * _LXSnow > 0) bury(s, fallen(at, level));
}

// Slopes of the rings that drops leave on standing water: one in each square, again and again.
vec2 rings(vec2 at) {
    vec2 cell = floor(at * 3.5);
    vec3 chance = fract(cell.xyx * vec3(0.1031, 0.1030, 0.0973));
    chance += dot(chance, chance.yxz + 33.33);
    chance = fract((chance.xxy + chance.yzz) * chance.zyx);
    float age = fract(Film.y * 1.4 + chance.z);
    vec2 way = fract(at * 3.5) - 0.35 - 0.3 * chance.xy;
    float far = length(way), front = far - age * 0.35;
    return way / max(far, 0.01) * sin(front * 60) * smoothstep(0.1, 0, abs(front)) * (1 - age) * _LXRain;
}
