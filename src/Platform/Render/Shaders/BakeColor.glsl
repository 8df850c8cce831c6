#shader Hidden/BakeColor eyes

#ifdef FRAGMENT
vec4 seen(Surface s, vec3 normal, vec3 toEye, float metres) { return vec4(s.albedo, 1); }
#endif
