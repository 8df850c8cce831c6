#shader Hidden/Frost screen
#property float _Strength 0.6
#texture _MainTex
#include Screen

#ifdef FRAGMENT
// pale and a little blue, yet what was darker stays darker; worked out on colours as a painter sees them
vec4 pixel(vec2 at) {
    vec4 paint = texture(_MainTex, at);
    vec3 seen = encoded(paint.rgb);
    float pale = clamp(0.75 * dot(seen, vec3(0.3, 0.59, 0.11)) + 0.38, 0, 1);
    return vec4(decoded(clamp(mix(seen, pale * vec3(0.97, 0.99, 1.03), _Strength), 0, 1)), paint.a);
}
#endif
