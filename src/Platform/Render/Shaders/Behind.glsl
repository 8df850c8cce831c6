// The solid things that were drawn before.
uniform sampler2D SceneDepth;

// what is held in the hands has the nearest tenth of the depth to itself; nothing else comes that near
#ifdef LOG_DEPTH
const float HeldFrom = 0.98;
#else
const float HeldFrom = 0.9;
#endif

bool isHeld(ivec2 pixel) { return ViewToClip[2][3] != 0 && texelFetch(SceneDepth, pixel, 0).r >= HeldFrom; }

// metres along the view
float metresAt(ivec2 pixel) {
    float depth = texelFetch(SceneDepth, pixel, 0).r;
    if (ViewToClip[2][3] != 0 && depth >= HeldFrom) depth = (depth - 0.9) * 10;
#ifdef LOG_DEPTH
    if (ViewToClip[2][3] == 0) return (depth * 2 - 1 - ViewToClip[3][2]) / ViewToClip[2][2];
    return exp2((1 - depth) * log2(1 + SunDirection.w)) - 1;
#else
    return ViewToClip[2][3] == 0 ? (depth - ViewToClip[3][2]) / ViewToClip[2][2] : ViewToClip[3][2] / max(depth - ViewToClip[2][2], 1e-7);
#endif
}

float behind() { return metresAt(ivec2(gl_FragCoord.xy)); }
