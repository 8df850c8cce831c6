#shader Hidden/Lorvex/Yuv420
#property float _W 1280
#property float _H 720
#texture _MainTex
#include Screen

// A frame as video encoders want it, in a picture of one channel, _W wide and _H * 3 / 2 high: all of the brightness, top row
// first, then each of the two colours at half the size, two of their rows in each row here. BT.601, 16 to 235.
#ifdef FRAGMENT
vec3 colorAt(vec2 pixel) { return encoded(texture(_MainTex, vec2(pixel.x / _W, 1 - pixel.y / _H)).rgb); }

vec4 pixel(vec2 unused) {
    vec2 here = floor(gl_FragCoord.xy);
    if (here.y < _H) return vec4(16 / 255.0 + dot(colorAt(here + 0.5), vec3(65.481, 128.553, 24.966)) / 255);
    float place = (here.y - _H) * _W + here.x, across = _W / 2, all = across * _H / 2;
    bool second = place >= all;
    if (second) place -= all;
    float row = floor(place / across);
    // the middle of four pixels: the sampler mixes them
    vec3 seen = colorAt(vec2(place - row * across, row) * 2 + 1);
    return vec4(128 / 255.0 + dot(seen, second ? vec3(112, -93.786, -18.214) : vec3(-37.797, -74.203, 112)) / 255);
}
#endif
