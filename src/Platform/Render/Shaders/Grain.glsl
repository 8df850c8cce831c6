// Close to the eye a picture's dots grow large and soft: finer grain takes over, so that a wall before one's nose isn't fog.
#ifdef FRAGMENT
// Even paint has little of it, or it would be felt.
void grain(inout Surface s, vec2 dots, vec2 run, float even) {
#ifndef PLAIN
    vec2 step = max(abs(dFdx(dots)), abs(dFdy(dots)));
    float large = smoothstep(1, 0.25, max(step.x, step.y)) * (1 - even);
    if (large <= 0) return;
    // two sizes: from one step away the finer one is smaller than what a screen shows
    vec2 fine = texture(Noise, dots * run / 16).yz + texture(Noise, dots * run / 70).yz * 0.9 - 0.95;
    s.albedo *= 1 + fine.y * 0.7 * large;
    s.normal.xy += fine * 0.22 * large;
#endif
}
#endif
