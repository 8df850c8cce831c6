#shader Lorvex/ScreenTex unlit
#property color _Color 1 1 1 1
#texture _MainTex
#include Lit
#include Film

// A pane that shows a picture of the whole view, each pixel where it stands: what lies behind, seen with other eyes.
#ifdef FRAGMENT
void surface(inout Surface s) {
    vec3 seen = _Color.rgb;
#ifdef HAS_MainTex
    seen *= texture(_MainTex, gl_FragCoord.xy * ScreenSize.zw).rgb;
#endif
    s.albedo = unfilmed(seen);
}
#endif
