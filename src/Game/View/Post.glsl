#shader Hidden/Lorvex/Post
#property float _Threshold 0.78
#property float _Intensity 0.32
#property float _Contrast 1.07
#property float _Sat 0.96
#property float _Vignette 0.22
#texture _MainTex
#texture _Bloom
#include Screen

// Pass 0 keeps what is bright, pass 1 softens it, pass 2 lays the glow over the picture and grades it.
#ifdef FRAGMENT
// soft over four by four pixels of the larger picture
vec3 around(vec2 at) {
    vec2 texel = 1 / vec2(textureSize(_MainTex, 0));
    return (texture(_MainTex, at + texel * vec2(-1, -1)).rgb + texture(_MainTex, at + texel * vec2(1, -1)).rgb
        + texture(_MainTex, at + texel * vec2(-1, 1)).rgb + texture(_MainTex, at + texel * vec2(1, 1)).rgb) * 0.25;
}

vec4 pixel(vec2 at) {
#if PASS == 0
    vec3 light = around(at);
    float most = max(encoded(light).r, max(encoded(light).g, encoded(light).b));
    return vec4(encoded(light * smoothstep(_Threshold, 1, most)), 1);
#elif PASS == 1
    return vec4(encoded(around(at)), 1);
#else
    vec3 light = texture(_MainTex, at).rgb;
#ifdef HAS_Bloom
    light += texture(_Bloom, at).rgb * _Intensity;
#endif
    vec3 color = (encoded(light) - 0.5) * _Contrast + 0.5;
    float grey = dot(color, vec3(0.25, 0.65, 0.1));
    color = mix(vec3(grey), color, _Sat);
    vec2 off = at - 0.5;
    return vec4(color * (1 - _Vignette * smoothstep(0.1, 0.5, dot(off, off))), 1);
#endif
}
#endif
