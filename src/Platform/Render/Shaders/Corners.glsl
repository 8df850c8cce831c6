#shader Hidden/Corners
#texture _MainTex
#include Screen

// Little light finds its way into corners, under things and between blades of grass. Pass 0 looks around from every second
// pixel, pass 1 softens what it found and darkens the picture with it.
#ifdef FRAGMENT
#include Behind
const float Far = 70, Reach = 0.7;

// the corners between fingers are as much smaller than those of rooms; what is nearer than so many metres has smaller ones too
const float Smaller = 7, Near = 3.5;

vec3 spot(ivec2 pixel) {
    float metres = metresAt(pixel);
    vec2 at = (vec2(pixel) + 0.5) / vec2(textureSize(SceneDepth, 0)) * 2 - 1;
    return vec3(at * metres / vec2(ViewToClip[0][0], ViewToClip[1][1]), metres);
}

vec3 shorter(vec3 a, vec3 b) { return abs(a.z) < abs(b.z) ? a : b; }

#if PASS == 0
vec4 pixel(vec2 unused) {
    ivec2 here = ivec2(gl_FragCoord.xy) * 2, last = textureSize(SceneDepth, 0) - 1;
    vec3 at = spot(here);
    if (at.z > Far) return vec4(1, 1, 0, 1);
    vec3 right = shorter(spot(min(here + ivec2(2, 0), last)) - at, at - spot(max(here - ivec2(2, 0), ivec2(0))));
    vec3 up = shorter(spot(min(here + ivec2(0, 2), last)) - at, at - spot(max(here - ivec2(0, 2), ivec2(0))));
    vec3 normal = normalize(cross(up, right));
    if (dot(normal, at) > 0) normal = -normal;

    float scale = isHeld(here) ? Smaller : max(Near / at.z, 1);
    float wide = clamp(Reach / scale / at.z * ViewToClip[1][1] * 0.5 * float(last.y), 5, 0.2 * float(last.y));
    // sixteen ways to look, side by side: pass 1 mixes just as many
    ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
    float way = float((cell.x * 4 + (cell.x + cell.y & 3) * 5 & 15)), turn = 6.2832 / 16 * way, begin = fract(way * 0.618);
    float hidden = 0;
    for (int i = 0; i < 8; i++) {
        float away = wide * (float(i) + begin) / 8, angle = turn + float(i) * 2.4;
        vec3 to = (spot(clamp(here + ivec2(away * vec2(cos(angle), sin(angle))), ivec2(0), last)) - at) * scale;
        float far2 = dot(to, to);
        hidden += max(dot(to, normal) - 0.015 - at.z * 0.002, 0) / (far2 + 0.015) * max(1 - far2 / (Reach * Reach * 1.6), 0);
    }
    float open = clamp(1 - hidden * 0.17, 0, 1);
    return vec4(mix(open, 1, smoothstep(Far * 0.5, Far, at.z)), at.z / Far, 0, 1);
}
#else
// one by its metres: over a flat thing that grows evenly across the picture, however steeply one looks at it
float nearness(ivec2 pixel) { return Far / metresAt(clamp(pixel, ivec2(0), textureSize(SceneDepth, 0) - 1)); }

float lesser(float a, float b) { return abs(a) < abs(b) ? a : b; }

vec4 pixel(vec2 unused) {
    ivec2 here = ivec2(gl_FragCoord.xy);
    float near = nearness(here);
    if (near < 1) return vec4(1);
    vec2 slope = vec2(lesser(nearness(here + ivec2(1, 0)) - near, near - nearness(here - ivec2(1, 0))),
        lesser(nearness(here + ivec2(0, 1)) - near, near - nearness(here - ivec2(0, 1))));
    // all sixteen ways, each as far as it was found on the same thing
    ivec2 first = (here + 1) / 2 - 2, last = textureSize(_MainTex, 0) - 1;
    float sum = 0, all = 0;
    for (int i = 0; i < 16; i++) {
        ivec2 texel = clamp(first + ivec2(i & 3, i >> 2), ivec2(0), last);
        vec2 found = texelFetch(_MainTex, texel, 0).rg;
        float beside = abs(found.g * (near + dot(slope, vec2(texel * 2 - here))) - 1);
        float same = max(1 - beside * 12, 0.002);
        sum += found.r * same;
        all += same;
    }
    return vec4(vec3(sum / all), 1);
}
#endif
#endif
