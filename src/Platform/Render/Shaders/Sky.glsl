#shader Lorvex/Sky sky
#property color _Zenith 0.22 0.34 0.54 1
#property color _Horizon 0.66 0.63 0.56 1
#property color _Dust 0.55 0.46 0.36 1
#property color _Ground 0.33 0.30 0.26 1
#property color _SunColor 1 0.9 0.75 1
#property color _CloudColor 0.95 0.93 0.9 1
#property color _CloudShade 0.45 0.45 0.48 1
#property float _Cover 0.6
#property float _Exposure 1
#property float _SunSize 0.0018
#property float _Stars 0
#include Screen

#ifdef FRAGMENT
float thickness(vec2 at) {
    return texture(Noise, at * 0.031).x * 0.62 + texture(Noise, at * 0.11 + 0.37).y * 0.26 + texture(Noise, at * 0.37).z * 0.12;
}

float stars(vec3 look) {
    // little cubes of sky, some with a star in them
    vec3 at = look * 140;
    vec3 cell = floor(at);
    float chance = fract(sin(dot(cell, vec3(12.9898, 78.233, 37.719))) * 43758.5453);
    if (chance < 0.985) return 0.0;
    vec3 place = 0.3 + 0.4 * fract(vec3(chance * 917, chance * 3571, chance * 7393));
    float spot = 1 - smoothstep(0.06, 0.22, distance(fract(at), place));
    return spot * (0.15 + 0.85 * pow(fract(chance * 41897), 5));
}

vec4 pixel(vec2 at) {
    vec4 far = ClipToWorld * vec4(at * 2 - 1, 0.5, 1);
    vec3 look = normalize(far.xyz / far.w - Eye.xyz);
    float up = max(look.y, 0);
    vec3 air = mix(_Horizon.rgb, _Zenith.rgb, pow(up, 0.55));
    air = mix(air, _Dust.rgb, 0.45 * exp(-up * 14));

    float toSun = max(dot(look, SunDirection.xyz), 0);
    vec3 glow = _SunColor.rgb * (pow(toSun, 5) * 0.07 + pow(toSun, 60) * 0.16);
    float radius = _SunSize * 4.5;
    float disc = smoothstep(radius * radius * 0.5, radius * radius * 0.36, 1 - toSun);
    if (_Stars > 0.01 && up > 0) air += stars(look) * _Stars * 0.9 * smoothstep(0, 0.25, up);

    if (look.y > 0.01) {
        // a layer of cloud above the land, drifting
        vec2 place = look.xz / (look.y + 0.11) * 3.2 + vec2(0.011, 0.005) * Film.y;
        float thick = thickness(place);
        float hole = mix(0.74, 0.26, _Cover);
        float cloud = smoothstep(hole, hole + 0.22, thick);
        float side = thick - thickness(place + SunDirection.xz * 0.9);
        float bright = clamp(0.52 + side * 3.2 - (thick - hole) * 0.75, 0, 1);
        vec3 white = mix(_CloudShade.rgb, _CloudColor.rgb, bright) + _SunColor.rgb * pow(toSun, 12) * 0.35 * (1 - cloud * 0.7);
        // far ones sink into the haze
        float near = smoothstep(0.015, 0.22, look.y);
        white = mix(air, white, 0.25 + 0.75 * near);
        air = mix(air + glow, white, cloud * (0.35 + 0.65 * near) * 0.96);
        disc *= 1 - cloud;
    }
    else air = mix(air + glow, _Ground.rgb, min(-look.y * 5, 1));

    air += _SunColor.rgb * disc * 9;
    // the air near the ground hides the sky behind it as well
    float clear = clearness(22 / max(look.y, 0.004));
    return vec4(mix(FogColor.rgb, air * _Exposure, clear), 1);
}
#endif
