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
        float spots = texture(Noise, at.xz * 0.11).x * 0.6 + texture(Noise, at.xz * 0.7).y * 0.4;
        float cover = smoothstep(0.1, 0.4, snow * level * 1.25 - spots * 0.8);
        s.albedo = mix(s.albedo, vec3(0.78, 0.81, 0.86), cover);
        s.smoothness = mix(s.smoothness, 0.35, cover);
        s.metallic *= 1 - cover;
    }
}
