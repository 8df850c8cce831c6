// Lamps: each part of the view, cut into tiles and slices, knows the few that reach it.
uniform sampler2D Lamps;
uniform usampler2D LampGrid;
uniform sampler2DShadow LampShadows;

ivec2 inRows(int place) { return ivec2(place & 255, place >> 8); }

uint gridAt(int place) { return texelFetch(LampGrid, inRows(place), 0).r; }

// of a place in the picture, 0..1, and its distance along the view
int lampCell(vec2 at, float depth) {
    vec2 tile = clamp(floor(at * LampCells.xy), vec2(0), LampCells.xy - 1);
    float slice = clamp(floor(log2(max(depth / LampCells.w, 1)) * Film.w), 0, LampCells.z - 1);
    return int(tile.x + LampCells.x * (tile.y + LampCells.y * slice));
}

// 1 where nothing stands between; away leads from the lamp, reaches as far as its light
float lampSees(int place, vec3 away, float reach) {
    // right, left, up, down, ahead, back; chosen without branches, which some drivers stumble over
    vec3 size = abs(away), side = vec3(away.x < 0 ? -1 : 1, away.y < 0 ? -1 : 1, away.z < 0 ? -1 : 1);
    bool across = size.x >= max(size.y, size.z), upright = !across && size.y >= size.z;
    vec3 seen = across ? vec3(-side.x * away.z, away.y, size.x)
        : upright ? vec3(away.x, -side.y * away.z, size.y) : vec3(side.z * away.x, away.y, size.z);
    float way = across ? 0.5 - side.x * 0.5 : upright ? 2.5 - side.y * 0.5 : 4.5 - side.z * 0.5;
    const vec2 faces = vec2(12, 24);
    const float near = 0.05, texel = 1.0 / 192, edge = 0.5 * texel;
    vec2 at = seen.xy / seen.z * 0.5 + 0.5;
    float row = floor(way / 2.99);
    vec2 corner = vec2(float(place & 3) * 3 + way - row * 3, float(place >> 2) * 2 + row);
#ifdef LOG_DEPTH
    float depth = 1 - log2(1 + seen.z * 0.97) / log2(1 + reach);
#else
    float depth = (near * reach / max(seen.z * 0.995, near) - near) / (reach - near);
#endif
#ifdef PLAIN
    return textureLod(LampShadows, vec3((corner + clamp(at, edge, 1 - edge)) / faces, depth), 0);
#else
    // four taps, each already mixed from four by the hardware: else one would see the picture's dots as teeth
    float sees = 0;
    for (int tap = 0; tap < 4; tap++) {
        vec2 aside = (tap < 2 ? 1.0 : -1.0) * ((tap & 1) == 0 ? vec2(1.05, 0.4) : vec2(-0.4, 1.05)) * texel;
        sees += textureLod(LampShadows, vec3((corner + clamp(at + aside, edge, 1 - edge)) / faces, depth), 0);
    }
    return sees * 0.25;
#endif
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
    if (light.w >= 0 && reach > 0) reach *= lampSees(int(light.w), -way, place.w);
    return light.rgb * reach;
}
