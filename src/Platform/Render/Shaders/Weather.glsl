// Rain and snow on what lies under the open sky. 1 on level ground, 0 on walls.
#global _LXWet
#global _LXSnow
#global _LXWinter

void weather(inout Surface s, vec3 at, float level) {
    float wet = _LXWet * (0.35 + 0.65 * level);
    s.albedo *= mix(1, 0.55, wet);
    s.smoothness = mix(s.smoothness, max(s.smoothness, 0.42), wet * level);
    float snow = _LXWinter * _LXSnow * 2;
    if (snow > 0) {
        vec2 wide = texture(Noise, at.xz * 0.11).xy, fine = texture(Noise, at.xz * 0.7).yz;
        float cover = smoothstep(0.1, 0.4, snow * level * 1.25 - wide.x * 0.48 - fine.x * 0.32);
        // the wind has laid it in low waves, dull where it is thin
        s.albedo = mix(s.albedo, vec3(0.58, 0.61, 0.66) * (0.8 + 0.35 * wide.y), cover);
        s.normal = normalize(mix(s.normal, vec3((wide - 0.5) * 0.5 + (fine - 0.5) * 0.25, 1), cover));
        s.smoothness = mix(s.smoothness, 0.35, cover);
        s.metallic *= 1 - cover;
    }
}
