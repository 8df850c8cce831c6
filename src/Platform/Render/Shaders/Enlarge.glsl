#shader Hidden/Enlarge
#texture _MainTex
#include Screen

// More pixels than were drawn. What is small keeps its shape: a far window must not become a stain.
#ifdef FRAGMENT
vec4 pixel(vec2 at) {
    vec2 size = vec2(textureSize(_MainTex, 0));
    // a curve through the four drawn pixels on each side; the two in the middle are read at once, corners hardly count
    vec2 middle = floor(at * size - 0.5) + 0.5, part = at * size - middle;
    vec2 before = part * (part * (1 - 0.5 * part) - 0.5), after = part * part * (0.5 * part - 0.5);
    vec2 second = part * (0.5 + part * (2 - 1.5 * part)), near = 1 - before - after;
    vec2 left = (middle - 1) / size, right = (middle + 2) / size, here = (middle + second / near) / size;
    vec3 centre = texture(_MainTex, here).rgb;
    vec3 a = texture(_MainTex, vec2(left.x, here.y)).rgb, b = texture(_MainTex, vec2(right.x, here.y)).rgb;
    vec3 c = texture(_MainTex, vec2(here.x, left.y)).rgb, d = texture(_MainTex, vec2(here.x, right.y)).rgb;
    vec4 shares = vec4(before.x * near.y, after.x * near.y, near.x * before.y, near.x * after.y);
    float inMiddle = near.x * near.y;
    vec3 color = (centre * inMiddle + a * shares.x + b * shares.y + c * shares.z + d * shares.w)
        / (inMiddle + shares.x + shares.y + shares.z + shares.w);
    return vec4(max(color, 0), 1);
}
#endif
