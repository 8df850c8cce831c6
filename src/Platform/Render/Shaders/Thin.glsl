// Twigs and blades far away: a pixel holds many of them and much sky. As many pixels are drawn, or samples of them, as there is
// wood, not all or none.
#ifdef FRAGMENT
float thin(sampler2D picture, vec2 at, float alpha) {
    float coarse = textureQueryLod(picture, at).x;
    if (coarse < 0.3) return alpha;
    vec2 grain = floor(at * vec2(textureSize(picture, 0)) / exp2(floor(coarse)));
    float lot = fract(52.9829189 * fract(dot(grain, vec2(0.06711056, 0.00583715))));
    if (FogReach.w > 0) return alpha < 0.02 ? 0 : alpha + (lot - 0.4) * 0.25;
    return alpha + _Cutoff - mix(_Cutoff, 0.12 + 0.7 * lot, min(coarse - 0.3, 1));
}
#endif
