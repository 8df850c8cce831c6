#shader Hidden/BakeNormal eyes

// as the eye sees it: x right, y up, z toward the eye
#ifdef FRAGMENT
vec4 seen(Surface s, vec3 normal, vec3 toEye, float metres) {
    vec3 n = mat3(WorldToView) * normal;
    return vec4(vec3(n.xy, -n.z) * 0.5 + 0.5, 1);
}
#endif
