// Many looks in one call: each place says whose values and pictures it has.
uniform samplerBuffer Looks;
int lookNumber;

vec4 valueOf(int place) { return texelFetch(Looks, lookNumber * 32 + place); }
