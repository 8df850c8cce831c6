// Rain and snow on what lies under the open sky. 1 on level ground, 0 on walls.
#global _LXWet
#global _LXSnow
#global _LXWinter rare
#global _LXRain

void weather(inout Surface s, vec3 at, float level) {
    float wet = _LXWet * (0.35 + 0.65 * level);
    s.albedo *= mix(1, 0.55, wet);
    s.smoothness = mix(s.smoothness, max(s.smoothness, 0.42), wet * level);
    float snow = _LXWinter * _LXSnow * 2;
    if (snow > 0) {
        vec2 on = at.xz + at.y * vec2(0.7, 0.4);
        vec2 wide = texture(Noise, on * 0.11).xy, fine = texture(Noise, on * 0.7).yz;
        float cover = smoothstep(0.1, 0.4, snow * level * 1.25 - wide.x * 0.48 - fine.x * 0.32);
        // the wind has laid it in low waves, dull where it is thin
        s.albedo = mix(s.albedo, vec3(0.5, 0.53, 0.58) * (0.8 + 0.35 * wide.y), cover);
        s.normal = normalize(mix(s.normal, vec3((wide - 0.5) * 0.5 + (fine - 0.5) * 0.25, 1), cover));
        s.smoothness = mix(s.smoothness, 0.35, cover);
        s.metallic *= 1 - cover;
    }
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
