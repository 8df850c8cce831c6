#shader Hidden/Enlarge
#texture _MainTex
#include Screen

// More pixels than were drawn: surfaces get back the contrast that this takes from them, and edges lose their steps.
#ifdef FRAGMENT
float bright(vec3 color) { return dot(color, vec3(0.3, 0.6, 0.1)); }

vec4 pixel(vec2 at) {
    vec2 texel = 1 / vec2(textureSize(_MainTex, 0));
    vec4 here = texture(_MainTex, at);
    vec3 a = texture(_MainTex, at + texel * vec2(-0.7, -0.7)).rgb, b = texture(_MainTex, at + texel * vec2(0.7, -0.7)).rgb;
    vec3 c = texture(_MainTex, at + texel * vec2(-0.7, 0.7)).rgb, d = texture(_MainTex, at + texel * vec2(0.7, 0.7)).rgb;
    vec4 light = vec4(bright(a), bright(b), bright(c), bright(d));
    float least = min(min(light.x, light.y), min(light.z, light.w)), most = max(max(light.x, light.y), max(light.z, light.w));
    // nothing gets brighter or darker than what lies around it: no rims
    vec3 sharp = clamp(here.rgb * 2 - (a + b + c + d) * 0.25, min(min(a, b), min(c, d)), max(max(a, b), max(c, d)));
    // along an edge both sides of it stay what they are
    vec2 along = vec2(light.x + light.y - light.z - light.w, light.y + light.w - light.x - light.z);
    along *= texel * 1.5 / max(max(abs(along.x), abs(along.y)), 0.02);
    vec3 smoothed = (texture(_MainTex, at + along).rgb + texture(_MainTex, at - along).rgb) * 0.35 + here.rgb * 0.3;
    return vec4(mix(sharp, smoothed, smoothstep(0.1, 0.3, most - least)), here.a);
}
#endif
