#shader Particle unlit fade twosided bent soft
#property color _Color 1 1 1 1
// 1: smoke and dust, which the world's light falls on; 0: fire and sparks, which shine by themselves
#property float _Lit 1
// brighter than white: flashes
#property float _Glow 1
// metres over which it fades into what stands behind it
#property float _Soft 0.5
#texture _MainTex
#include Lit
#include Paint

#ifdef VERTEX
#ifndef DEPTH
#include Lamps
uniform sampler2DArrayShadow ShadowMap;

// a cloud is lit at its corners, as if it were a ball: cheap, and soft as smoke is
vec3 lightOn(vec3 centre, vec3 corner) {
    vec3 away = normalize(centre - Eye.xyz);
    vec3 n = normalize(normalize(corner - centre + vec3(0, 1e-5, 0)) - away * 0.7);
    float metres = distance(centre, Eye.xyz);
    vec3 light = ambient(n) * 1.05;
    float lit = 1;
    int cascade = 0;
    while (cascade < int(ShadowTexel.z) && metres > ShadowReach[cascade]) cascade++;
    if (cascade < int(ShadowTexel.z)) {
        vec4 p = WorldToShadow[cascade] * vec4(centre, 1);
        lit = mix(1, texture(ShadowMap, vec4(p.xy, cascade, p.z)), ShadowTexel.w);
    }
    // against the sun its edges glow
    float through = max(dot(away, SunDirection.xyz), 0);
    light += SunLight.rgb * lit * (0.27 + 0.36 * dot(n, SunDirection.xyz) + 0.5 * through * through * through);
    if (Film.z > 0) {
        vec4 clip = toClip(centre);
        uint cell = gridAt(lampCell(clip.xy / max(clip.w, 0.01) * 0.5 + 0.5, clip.w));
        int next = int(cell >> 8), end = next + int(cell & 255u);
        for (; next < end; next++) {
            vec3 toLamp;
            vec3 arrives = lampLight(int(gridAt(next)), centre, toLamp);
            light += arrives * (0.5 + 0.4 * dot(n, toLamp));
        }
    }
    return max(light, vec3(0));
}
#endif

void bend(inout vec3 world, inout vec3 normal) {
    vec3 centre = vec3(row0.w, row1.w, row2.w);
    // a flat picture has no third direction: there stands which picture of how many it is
    float picture = row0.z, columns = max(row1.z, 1), rows = max(row2.z, 1);
    vec2 cell = vec2(mod(picture, columns), rows - 1 - floor(picture / columns));
    uv = (uv + cell) / vec2(columns, rows);
    normal = Eye.xyz - centre;
    color = extra;
    // thinner than a pixel, a drop of rain would blink: it stays one pixel wide and pales instead
    vec3 right = vec3(row0.x, row1.x, row2.x);
    float wide = length(right), least = pixelAt(centre);
    if (wide < least && wide > 0) {
        world += right * (least / wide - 1) * position.x;
        color.a *= sqrt(wide / least);
    }
#ifndef DEPTH
    color.rgb *= mix(vec3(1), lightOn(centre, world), _Lit) * _Glow;
#endif
}
#endif

#ifdef FRAGMENT
#ifdef BEHIND
#include Behind

// how far it is to what stands behind; above ground that is its height, or smoke would begin with a line there
float toSurface(float here) {
    float metres = behind();
    // metres that the ground recedes for each that the view rises; what recedes to a side is a body, steeper is an edge
    const float Edge = 60;
    // clearer than this a cloud isn't over ground that one looks along, or every tuft in it would stand out pale
    const float Least = 0.5;
    float steep = max(dFdy(metres) - 2 * abs(dFdx(metres)), 0) * ViewToClip[1][1] * ScreenSize.y * 0.5 / metres;
    return (metres - here) * (steep < Edge ? max(inversesqrt(1 + steep * steep), Least) : 1);
}
#endif

void surface(inout Surface s) {
    vec4 paint = painted(uv);
    s.albedo = paint.rgb;
    s.alpha = min(paint.a, 1);
    float here = 1 / gl_FragCoord.w;
#ifdef BEHIND
    s.alpha *= clamp(toSurface(here) / max(_Soft, 0.001), 0, 1);
#endif
    // what touches the eye would blink
    s.alpha *= clamp((here - 0.1) / max(_Soft, 0.001), 0, 1);
}
#endif
