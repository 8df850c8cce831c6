// What a material and its mesh say about colour, all together.
#ifdef FRAGMENT
vec4 painted(vec2 at) {
    vec4 paint = _Color * color;
#ifdef HAS_MainTex
    paint *= texture(_MainTex, at);
#endif
    return paint;
}
#endif
