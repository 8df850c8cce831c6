// Lamps: each part of the view, cut into tiles and slices, knows the few that reach it.
uniform samplerBuffer Lamps;
uniform usamplerBuffer LampGrid;
uniform sampler2DShadow LampShadows;

// of a place in the picture, 0..1, and its distance along the view
int lampCell(vec2 at, float depth) {
    vec2 tile = clamp(floor(at * LampCells.xy), vec2(0), LampCells.xy - 1);
    float slice = clamp(floor(log2(max(depth / LampCells.w, 1)) * Film.w), 0, LampCells.z - 1);
    return int(tile.x + LampCells.x * (tile.y + LampCells.y * slice));
}

// 1 where nothing stands between; away leads from the lamp, reaches as far as its light
float lampSees(int place, vec3 away, float reach) {
    vec3 size = abs(away);
    vec3 seen;
    int way;
    if (size.x >= size.y && size.x >= size.z) {
        way = away.x > 0 ? 0 : 1;
        seen = vec3(away.x > 0 ? -away.z : away.z, away.y, size.x);
    }
    else if (size.y >= size.z) {
        way = away.y > 0 ? 2 : 3;
        seen = vec3(away.x, away.y > 0 ? -away.z : away.z, size.y);
    }
    else {
        way = away.z > 0 ? 4 : 5;
        seen = vec3(away.z > 0 ? away.x : -away.x, away.y, size.z);
    }
    const vec2 faces = vec2(12, 20);
    const float near = 0.05, edge = 0.5 / 192;
    vec2 at = clamp(seen.xy / seen.z * 0.5 + 0.5, edge, 1 - edge);
    at += vec2((place & 3) * 3 + way % 3, (place >> 2) * 2 + way / 3);
#ifdef LOG_DEPTH
    float depth = 1 - log2(1 + seen.z * 0.97) / log2(1 + reach);
#else
    float depth = (near * reach / max(seen.z * 0.995, near) - near) / (reach - near);
#endif
    return texture(LampShadows, vec3(at / faces, depth));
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
    if (light.w >= 0 && reach > 0.0005) reach *= lampSees(int(light.w), -way, place.w);
    return light.rgb * reach;
}
