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
#include Clouds

// Little squares of sky, some with a star in them: most are hardly there, a few are bright.
float stars(vec3 look) {
    // also below the horizon, where nobody sees it: pixels side by side tell how large one is
    vec2 at = look.xz / max(1 + look.y, 0.2) * 45;
    mat2 onePixel = mat2(dFdx(at), dFdy(at));
    vec2 cell = floor(at);
    float chance = fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453);
    if (chance < 0.8) return 0.0;
    vec2 place = 0.2 + 0.6 * fract(vec2(chance * 917, chance * 3571));
    // round, and as small at the edges of the picture
    float pixels = length(inverse(onePixel) * (fract(at) - place));
    float size = 0.45 + ScreenSize.y / 1800;
    return exp(-pixels * pixels / (size * size)) * (0.06 + 0.9 * pow(fract(chance * 41897), 9));
}

vec4 pixel(vec2 at) {
    // turned, not measured at a place before the eye: far from the middle of the map pixels side by side would look the same way
    vec3 look = normalize(vec3((at * 2 - 1) / vec2(ViewToClip[0][0], ViewToClip[1][1]), 1) * mat3(WorldToView));
    float up = max(look.y, 0);
    float toSun = max(dot(look, SunDirection.xyz), 0);
    // what shines no more has set
    vec3 sun = _SunColor.rgb * min(SunLight.g * 8, 1);

    vec3 air = mix(sunward(_Horizon.rgb, look), _Zenith.rgb, pow(up, 0.42));
    air = mix(air, sunward(_Dust.rgb, look), 0.3 * exp(-up * 14));
    air += sun * (pow(toSun, 6) * 0.1 + pow(toSun, 60) * 0.25 + pow(toSun, 700) * 0.4);

    float radius = _SunSize * 6;
    float disc = smoothstep(radius * radius * 0.5, radius * radius * 0.36, 1 - toSun);

    vec2 place = above(look);
    float thick = thickness(place);
    float hole = mix(0.78, 0.2, _Cover);
    float cloud = smoothstep(hole, hole + 0.16, thick);
    // thin parts let the light through, and the sides that look to the sun have more of it
    float toward = thickness(place + normalize(SunDirection.xz + 1e-5) * 0.3);
    float light = min(exp((mix(hole, 0.44, _Cover) - thick) * 6), 1.25) * clamp(1 + (thick - toward) * 6, 0.4, 1.7);
    vec3 white = mix(_CloudShade.rgb, _CloudColor.rgb, light);
    white += sun * light * light * (pow(toSun, 4) * 0.12 + pow(toSun, 24) * 0.3);
    // far ones sink into the haze
    float near = exp(-length(place - Clouds.xy) * 0.14);
    air = mix(air, mix(air, white, near), cloud);
    if (_Stars > 0.01) air += stars(look) * _Stars * smoothstep(0, 0.25, up) * (1 - cloud);
    disc *= 1 - cloud;

    if (look.y < 0) air = mix(air, _Ground.rgb, min(-look.y * 5, 1));
    // the sun blinds; the moon is blue and shows its seas
    float seas = texture(Noise, (look.xz - SunDirection.xz) / radius * 0.06 + 0.3).x;
    air += sun * disc * (sun.b > sun.r ? 1.2 + 2.2 * seas : 9);
    // the air near the ground hides the sky behind it as well, and far land ends in it
    float clear = clearness(22 / max(look.y, 0.004)) * (1 - 0.85 * exp(-up * 9));
    return vec4(mix(haze(look), air * _Exposure * (1.1 + 0.35 * SunLight.g * SunDirection.y), clear), 1);
}
#endif
