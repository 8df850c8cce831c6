// Lamps: each part of the view, cut into tiles and slices, knows the few that reach it.
uniform sampler2D Lamps;
uniform usampler2D LampGrid;

ivec2 inRows(int place) { return ivec2(place & 255, place >> 8); }

uint gridAt(int place) { return texelFetch(LampGrid, inRows(place), 0).r; }

// of a place in the picture, 0..1, and its distance along the view
int lampCell(vec2 at, float depth) {
    vec2 tile = clamp(floor(at * LampCells.xy), vec2(0), LampCells.xy - 1);
    float slice = clamp(floor(log2(max(depth / LampCells.w, 1)) * Film.w), 0, LampCells.z - 1);
    return int(tile.x + LampCells.x * (tile.y + LampCells.y * slice));
}

// the light of one lamp at a place, and the way to it
vec3 lampLight(int lamp, vec3 at, out vec3 toLamp) {
    vec4 place = texelFetch(Lamps, inRows(lamp * 3), 0);
    vec4 light = texelFetch(Lamps, inRows(lamp * 3 + 1), 0);
    vec4 cone = texelFetch(Lamps, inRows(lamp * 3 + 2), 0);
    vec3 way = place.xyz - at;
    float far2 = dot(way, way) / (place.w * place.w);
    toLamp = way * inversesqrt(max(dot(way, way), 1e-6));
    float edge = max(1 - far2 * far2, 0);
    float reach = edge * edge / (1 + 25 * far2);
    // w is the cosine at which a spot ends; -1 shines everywhere
    if (cone.w > -1) reach *= smoothstep(cone.w, mix(cone.w, 1, 0.35), dot(-toLamp, cone.xyz));
    return light.rgb * reach;
}
