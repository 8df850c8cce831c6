#shader Hidden/BakeShape eyes

// where it faces as it stands, and whether light shines through
#ifdef FRAGMENT
vec4 seen(Surface s, vec3 normal, vec3 toEye, float metres) { return vec4(normal * 0.5 + 0.5, s.through.g); }
#endif
