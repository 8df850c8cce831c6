#shader Lorvex/Scope unlit fade
#property float _Live 0
#property float _Style 0
// where the eye is: beside the axis in widths of the lens, and how much too far back, in eye reliefs
#property vec4 _Eye 0 0 0 0
#texture _ScopeTex
#include Lit
#include Film

// The eyepiece of a scope. Its square is a little wider than the glass.
#ifdef FRAGMENT
const float Rim = 1 / 1.02;

// how much of the pixel a line of this half width covers
float stroke(float away, float width, float pixel) { return clamp((width - abs(away)) / pixel + 0.5, 0, 1); }

float reticle(vec2 at, float pixel) {
    float thin = max(0.0022, pixel * 0.5), thick = 0.011;
    float gap = 0.028;
    vec2 from = abs(at);
    float hairs = max(stroke(at.y, thin, pixel) * step(gap, from.x), stroke(at.x, thin, pixel) * step(gap, from.y));
    // posts lead the eye inwards; none from above
    float posts = max(stroke(at.y, thick, pixel) * step(0.62, from.x), stroke(at.x, thick, pixel) * step(0.62, -at.y));
    // marks for the fall of the bullet and for a target that runs
    float marks = 0;
    for (int i = 1; i <= 5; i++) {
        float place = float(i) * 0.105;
        marks = max(marks, stroke(at.y + place, thin, pixel) * step(from.x, 0.034 - float(i) * 0.002));
        marks = max(marks, stroke(from.x - place, thin, pixel) * step(from.y, 0.02));
    }
    return max(max(hairs, posts), marks);
}

void surface(inout Surface s) {
    vec2 at = (uv * 2 - 1) / Rim;
    float away = length(at), pixel = fwidth(away);
    s.alpha = clamp((1 - away) / max(pixel, 1e-4) + 0.5, 0, 1);

    // the coating of the glass mirrors the sky a little, greenish
    vec3 n = normalize(normalWorld);
    vec3 way = reflect(normalize(world - Eye.xyz), n);
    vec3 glass = ambient(way) * vec3(0.05, 0.085, 0.08) + vec3(0.004, 0.006, 0.006);
#ifdef HAS_ScopeTex
    if (_Live > 0.5) {
        vec3 seen = texture(_ScopeTex, at * 0.5 + 0.5).rgb;
        // away from its place the eye sees the dark inside of the tube, from the side it left to
        vec2 off = at + _Eye.xy * 2.4;
        float wide = 1.02 - 0.32 * abs(_Eye.z);
        float open = 1 - smoothstep(wide - 0.1 - 0.2 * abs(_Eye.z), wide, length(off));
        seen *= open * (1 - 0.25 * away * away * away * away);
        float lines = reticle(at, pixel);
        seen = mix(seen, _Style > 0.5 ? vec3(0.85) : vec3(0.003), lines * (0.25 + 0.75 * open));
        // a little lamp lights the middle
        float lamp = 1 - smoothstep(0.006, 0.006 + max(pixel, 0.004), away);
        seen = mix(seen, vec3(0.9, 0.06, 0.03), lamp * open);
        glass = unfilmed(seen) + glass * 0.12;
    }
#endif
    s.albedo = glass;
}
#endif
