#shader Hidden/Copy screen
#texture _MainTex
#include Screen

#ifdef FRAGMENT
vec4 pixel(vec2 at) { return texture(_MainTex, at); }
#endif
