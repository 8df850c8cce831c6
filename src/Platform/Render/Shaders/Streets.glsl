// Asphalt with a kerb, and beside it footpaths of slabs; mud has come over all of it. Metres from the middle of a street:
#define KERB 3.75
#define PATH 4.5
#define PATH_END 5.9
#define SLAB 0.7

// A dark line, so many metres from here and so wide; one that is thinner than a pixel would flicker.
float joint(float away, float wide, float pixel) {
    return smoothstep(wide + pixel, wide * 0.5, abs(away)) * wide / (wide + pixel);
}

// asphalt: its picture here. aside: metres from the middle; torn: how far shells have broken it up, 0..1.
void pave(inout Surface s, vec3 asphalt, float aside, float torn, float metres) {
    vec4 fine = texture(Noise, world.xz * 0.23), wide = texture(Noise, world.xz * 0.051 + 0.4);
    float pixel = metres * 0.0012, crumbled = 0.5 * (fine.x - 0.5) + 1.4 * torn;
    // frost has lifted pieces out of it
    float lasts = smoothstep(0.3, 0.36, 0.5 * fine.y + 0.5 * wide.z - 0.5 * torn);
    float road = smoothstep(0, 0.1, KERB - aside - crumbled) * lasts;
    float kerb = smoothstep(0.1, 0.07, abs(aside - KERB - 0.09)) * smoothstep(0.42, 0.45, wide.y + 0.2 - torn);
    float path = smoothstep(0, 0.05, min(aside - PATH, PATH_END - aside) - 0.5 * crumbled);

    // wheels keep two tracks clean on each side; mud lies between them, and most of it along the kerb
    float wheels = smoothstep(0.45, 0.15, abs(abs(aside + 0.8 * (wide.x - 0.5) - 1.9) - 0.85));
    float mud = smoothstep(0.4, 0.75, wide.w * 0.6 + fine.w * 0.4 + 0.25 * smoothstep(2.8, KERB, aside) - 0.25 * wheels);
    vec3 tar = asphalt * (1 - 0.22 * wheels) * (0.62 + 0.5 * wide.y);
    // who braked hard left his rubber there
    float skid = aside + 5 * (texture(Noise, world.xz * 0.009).y - 0.5), left = smoothstep(0.56, 0.6, wide.x);
    tar *= 1 - 0.45 * left * max(smoothstep(0.13, 0.08, abs(skid - 0.6)), smoothstep(0.13, 0.08, abs(skid - 2.1)));
    tar *= 1 - 0.7 * joint(aside + 0.05 * (fine.z - 0.5), 0.02, pixel);

    // each slab lies a little otherwise; some are gone
    vec2 on = vec2(dot(world.xz, _Furrows.xy), dot(world.xz, vec2(-_Furrows.y, _Furrows.x))) / SLAB, slab = floor(on);
    vec2 rim = (0.5 - abs(on - slab - 0.5)) * SLAB;
    float lot = fract(sin(dot(slab, vec2(12.99, 78.23))) * 437.5);
    path *= step(0.06 + 0.5 * smoothstep(0.55, 0.75, wide.z) + torn, lot);
    vec3 stone = vec3(0.2, 0.19, 0.17) * (0.55 + 2.6 * asphalt.g) * (0.85 + 0.3 * lot) * (1 - joint(min(rim.x, rim.y), 0.03, pixel));

    vec3 laid = mix(mix(stone, tar, road), vec3(0.23, 0.22, 0.2) * (0.7 + 0.5 * fine.z), kerb);
    float all = max(max(road, kerb), path);
    s.albedo = mix(s.albedo, laid, all * (1 - 0.75 * mud));
    s.normal = normalize(mix(s.normal, vec3(0, 0, 1), all * 0.7));
}
