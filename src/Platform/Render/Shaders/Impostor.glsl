#shader Hidden/Impostor bent airy
// metres from the axis outwards, from the middle of the crown down and up, and where it stands
#property vec4 _Size 1 1 1 0
// how many around, how many rows, from one row to the next, pixels upwards
#property vec4 _Pictures 8 3 0.65 192
#texture _MainTex
#texture _BumpMap
#include Lit
#include Weather

// A card that turns to the eye, and the pictures that were taken nearest to where the eye is.
#ifdef VERTEX
// metres of the picture below and above the middle of the crown, from this height
vec2 span(float height) { return _Size.yz * cos(height) + _Size.x * sin(height); }

void bend(inout vec3 world, inout vec3 normal) {
    vec3 x = vec3(row0.x, row1.x, row2.x), y = vec3(row0.y, row1.y, row2.y), z = vec3(row0.z, row1.z, row2.z);
    float scale = max(length(y), 1e-5);
    vec3 middle = place(vec3(0, _Size.w + _Size.y, 0));
    vec3 toEye = Eye.xyz - middle;
    toEye = normalize(vec3(dot(x, toEye), dot(y, toEye), dot(z, toEye)) + vec3(0, 0, 1e-5));
    vec3 right = normalize(vec3(-toEye.z, 0, toEye.x) - vec3(1e-5, 0, 0)), up = cross(right, toEye);
    float height = asin(clamp(toEye.y, 0, 1)), row = min(height / _Pictures.z, _Pictures.y - 1);

    vec2 here = span(height);
    float rise = position.y * (position.y < 0 ? here.x : here.y);
    vec3 local = right * (_Size.x * position.x) + up * rise;
    vec3 offset = turn(local);
    world = middle + offset;

    // upwards in the pictures of the row below and above; the foot of the trunk stays where it is
    uv.x = position.x * 0.5 + 0.5;
    for (int i = 0; i < 2; i++) {
        float from = min(floor(row) + float(i), _Pictures.y - 1) * _Pictures.z;
        vec2 there = span(from);
        float at = rise * (rise < 0 ? clamp(cos(from) / cos(height), 0.8, 1.25) : 1);
        at = (at + there.x) / (there.x + there.y);
        if (i == 0) uv.y = at;
        else uv2.x = at;
    }
    // how far toward the sun in the crown
    uv2.y = dot(offset, SunDirection.xyz) / (_Size.x * scale);
    normal = y / scale;
    tangentWorld = vec4(x / scale, 1);
#ifdef DEPTH
    float coarse = 1;
#else
    float coarse = log2(max(pixelAt(middle) * _Pictures.w / ((_Size.y + _Size.z) * scale), 1));
#endif
    own = vec4(mod(atan(toEye.x, toEye.z) / 6.2831853 * _Pictures.x + _Pictures.x, _Pictures.x), row, 0, coarse);
}
#else
float lot(vec2 grain) { return fract(52.9829189 * fract(dot(grain, vec2(0.06711056, 0.00583715)))); }

void surface(inout Surface s) {
    // every grain draws lots which of the four nearest pictures it shows: no switch is seen while somebody walks around
    vec2 grain = floor(vec2(uv.x, uv.y) * _Pictures.w / exp2(floor(own.w)));
    vec2 lots = vec2(lot(grain + 17), lot(grain.yx + 71));
    vec2 which = floor(own.xy) + vec2(lessThan(lots, smoothstep(0.2, 0.8, fract(own.xy))));
    vec2 at = vec2(uv.x, which.y > own.y ? uv2.x : uv.y);
    if (at.y < 0 || at.y > 1) discard;
    at = (vec2(mod(which.x, _Pictures.x), which.y) + at) / _Pictures.xy;

    // where a pixel sees about one of theirs, it shows that one, not a blur of four
    vec2 size = vec2(textureSize(_MainTex, 0)), texel = at * size - 0.5;
    vec2 beyond = (fract(texel) - 0.5) * mix(4, 1, clamp(own.w, 0, 1)) + 0.5;
    at = (floor(texel) + clamp(beyond, 0, 1) + 0.5) / size;
    vec4 paint = textureLod(_MainTex, at, own.w);
    if (paint.a < 0.02) discard;
    vec4 shape = textureLod(_BumpMap, at, own.w);
    // as many samples are drawn as there is wood
    float samples = max(FogReach.w, 1);
    s.alpha = paint.a + (lot(grain) - 0.5) / samples;
    s.albedo = paint.rgb / paint.a;
    s.through = vec3(shape.a / paint.a);
    vec3 n = shape.rgb / paint.a * 2 - 1;
    n /= max(length(n), 1.01);
    s.smoothness = 0.08;
    s.airy = _Size.x;
    // low light crosses more of the crown
    s.reached = mix(0.75, 0.92, max(SunDirection.y, 0));
    weather(s, world, mix(0.13, 0.3, min(s.through.g * 2, 1)) + 0.2 * _LXWinter);
    vec3 x = tangentWorld.xyz, y = normalWorld;
    s.normal = x * n.x + y * n.y + cross(x, y) * n.z;
}
#endif
