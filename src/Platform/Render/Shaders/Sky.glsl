#shader Lorvex/Sky sky
#property color _Zenith 0.40 0.50 0.62 1
#property color _Horizon 0.78 0.80 0.80 1
#property color _Ground 0.35 0.33 0.30 1
#property float _Exposure 1
#include Screen

#ifdef FRAGMENT
vec4 pixel(vec2 at) {
    vec4 far = ClipToWorld * vec4(at * 2 - 1, 0.5, 1);
    vec3 look = normalize(far.xyz / far.w - Eye.xyz);
    vec3 air = look.y > 0 ? mix(_Horizon.rgb, _Zenith.rgb, pow(look.y, 0.45)) : mix(_Horizon.rgb, _Ground.rgb, min(-look.y * 6, 1));
    float toSun = max(dot(look, SunDirection.xyz), 0);
    air += SunLight.rgb * (pow(toSun, 6) * 0.06 + pow(toSun, 90) * 0.12 + smoothstep(0.99985, 0.9999, toSun) * 12);
    // thick air hides the sky as well
    return vec4(mix(FogColor.rgb, air * _Exposure, mix(clearness(1500), 1, clamp(look.y * 3, 0, 1))), 1);
}
#endif
