// What soaks cloth, and dirties what is stuck to it.
#ifdef FRAGMENT
float smudges(vec2 at) {
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, at - cell);
    // a lot for each of the four corners. Without sines: some drivers write them out each time
    vec4 x = fract((cell.x + vec4(0, 1, 0, 1)) * 0.1031), y = fract((cell.y + vec4(0, 0, 1, 1)) * 0.1031);
    vec4 mixed = x * (x + y + 66.66) + y * (x + 33.33);
    vec4 corner = fract((x + y + 2 * mixed) * (x + mixed));
    return mix(mix(corner.x, corner.y, part.x), mix(corner.z, corner.w, part.x), part.y);
}

// finer and coarser ones together
float stains(vec2 at, vec3 sizes, vec3 shares) {
#ifdef PLAIN
    return smudges(at * sizes.x);
#else
    return shares.x * smudges(at * sizes.x) + shares.y * smudges(at * sizes.y + 5) + shares.z * smudges(at * sizes.z);
#endif
}

// Blood, as much as _Blood says.
void soak(inout Surface s, vec2 at) {
    // soaked from inside: dark in the middle of each stain, thin at its edge
    if (_Blood > 0.0) {
        float soaked = stains(at, vec3(7, 21, 70), vec3(0.65, 0.25, 0.1));
        float wet = smoothstep(0.0, 0.10, soaked - 1.0 + 0.56 * _Blood);
        s.albedo = mix(s.albedo, s.albedo * vec3(0.30, 0.07, 0.06) + vec3(0.020, 0.002, 0.0015), wet * 0.92);
        s.smoothness = mix(s.smoothness, 0.42, wet);
    }
}
#endif
