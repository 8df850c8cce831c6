#shader Hidden/BakeColor eyes

// less light reaches what lies deep in the crown
#ifdef FRAGMENT
vec4 seen(Surface s, vec3 normal, vec3 toEye, float metres) {
    float middle = SunDirection.w / 2;
    float deep = ((WorldToView * vec4(world, 1)).z - middle) / (middle - 1);
    return vec4(s.albedo * mix(1, 0.25, smoothstep(-0.45, 0.35, deep)), 1);
}
#endif
