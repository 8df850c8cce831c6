// Lamps: each part of the view, cut into tiles and slices, knows the few that reach it.
uniform samplerBuffer Lamps;
uniform usamplerBuffer LampGrid;

// of a place in the picture, 0..1, and its distance along the view
int lampCell(vec2 at, float depth) {
    vec2 tile = clamp(floor(at * LampCells.xy), vec2(0), LampCells.xy - 1);
    float slice = clamp(floor(log2(max(depth / LampCells.w, 1)) * Film.w), 0, LampCells.z - 1);
    return int(tile.x + LampCells.x * (tile.y + LampCells.y * slice));
}

// the light of one lamp at a place, and the way to it
vec3 lampLight(int lamp, vec3 at, out vec3 toLamp) {
    vec4 place = texelFetch(Lamps, lamp * 3);
    vec4 light = texelFetch(Lamps, lamp * 3 + 1);
    vec4 cone = texelFetch(Lamps, lamp * 3 + 2);
    vec3 way = place.xyz - at;
    float far2 = dot(way, way) / (place.w * place.w);
    toLamp = way * inversesqrt(max(dot(way, way), 1e-6));
    if (far2 >= 1) return vec3(0);
    float edge = 1 - far2 * far2;
    float reach = edge * edge / (1 + 25 * far2);
    // w is the cosine at which a spot ends; -1 shines everywhere
    if (cone.w > -1) reach *= smoothstep(cone.w, mix(cone.w, 1, 0.35), dot(-toLamp, cone.xyz));
    return light.rgb * reach;
}
