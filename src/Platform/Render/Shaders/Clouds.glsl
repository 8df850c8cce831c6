// Clouds lie over the land like a shell: toward the horizon they sink instead of crowding together. In heights of the clouds.
vec2 above(vec3 look) {
    const float earth = 70;
    float up = max(look.y, 0) * earth;
    return look.xz * (sqrt(up * up + 2 * earth + 1) - up) + Clouds.xy;
}

float thickness(vec2 at) {
    vec2 bent = at + (texture(Noise, at * 0.11).yz - 0.5) * 0.3;
    return texture(Noise, bent * 0.057).x * 0.5 + texture(Noise, bent * 0.17).w * 0.32 + texture(Noise, bent * 0.43).y * 0.18;
}
