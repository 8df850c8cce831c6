// Many looks in one call: each corner says whose values and pictures it has.
uniform samplerBuffer Looks;
uniform sampler2DArray Fabrics;

#ifdef VERTEX
layout(location = 7) in float lookIn;
flat out int lookNumber;
#else
flat in int lookNumber;
#endif

vec4 valueOf(int place) { return texelFetch(Looks, lookNumber * 32 + place); }
vec4 pictureOf(float layer, vec2 at) { return texture(Fabrics, vec3(at, layer)); }
