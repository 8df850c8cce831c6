// The solid things that were drawn before.
uniform sampler2D SceneDepth;

// metres along the view
float metresAt(ivec2 pixel) {
    float depth = texelFetch(SceneDepth, pixel, 0).r;
#ifdef LOG_DEPTH
    if (ViewToClip[2][3] == 0) return (depth * 2 - 1 - ViewToClip[3][2]) / ViewToClip[2][2];
    return exp2((1 - depth) * log2(1 + SunDirection.w)) - 1;
#else
    return ViewToClip[2][3] == 0 ? (depth - ViewToClip[3][2]) / ViewToClip[2][2] : ViewToClip[3][2] / max(depth - ViewToClip[2][2], 1e-7);
#endif
}

float behind() { return metresAt(ivec2(gl_FragCoord.xy)); }
