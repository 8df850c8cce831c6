#shader Hidden/Lorvex/Near screen
#property float _Focus 0.2
#property float _Amount 1
#texture _MainTex
#include Screen

// Who looks at his sights doesn't see sharply what lies between them and his eye.
#ifdef FRAGMENT
#include Behind

// what is close to the eye is spread over this share of the picture's height
const float Widest = 0.03;
const int Looks = 36;

// 0 sharp .. 1
float spread(vec2 at) {
    ivec2 pixel = ivec2(at * vec2(textureSize(SceneDepth, 0)));
    return isHeld(pixel) ? _Amount * clamp((_Focus / metresAt(pixel) - 1.1) * 0.8, 0, 1) : 0;
}

vec4 pixel(vec2 at) {
    vec3 seen = texture(_MainTex, at).rgb;
    // sights stand in the middle of the picture: what is nearer lies below
    if (at.y > 0.5) return vec4(seen, 1);
    float widest = Widest * ScreenSize.y, most = spread(at), near = most;
    // most of the picture is far from anything like that
    for (int i = 0; i < 6; i++) near += spread(at + 0.8 * widest * vec2(cos(float(i) * 1.05), sin(float(i) * 1.05)) * ScreenSize.zw);
    if (near == 0) return vec4(seen, 1);
    vec4 sum = vec4(0);
    for (int i = 0; i < Looks; i++) {
        float away = sqrt((float(i) + 0.5) / float(Looks)), angle = float(i) * 2.4;
        vec2 there = at + away * widest * vec2(cos(angle), sin(angle)) * ScreenSize.zw;
        float wide = spread(there), share = clamp((wide - away) * widest + 0.5, 0, 1) * step(0.001, wide);
        sum += vec4(texture(_MainTex, there).rgb, 1) * share;
        most = max(most, wide * step(0.001, share));
    }
    if (sum.a == 0) return vec4(seen, 1);
    return vec4(mix(seen, sum.rgb / sum.a, min(sum.a / (float(Looks) * max(most * most, 0.04)), 1)), 1);
}
#endif
