// Many looks in one call: each place says whose values and pictures it has.
uniform sampler2D Looks;
int lookNumber;

vec4 valueOf(int place) { return texelFetch(Looks, ivec2(place, lookNumber), 0); }
