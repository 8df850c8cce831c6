#shader Hidden/Impostor bent airy
#property vec4 _Size 1 1 0 0
#property float _Cutoff 0.33
#texture _MainTex
#texture _BumpMap
#include Lit
#include Weather
#include Thin

#ifdef VERTEX
void bend(inout vec3 world, inout vec3 normal) {
    // a card that turns to the eye and shows the side that the eye would see
    vec3 foot = vec3(row0.w, row1.w, row2.w);
    vec3 up = vec3(row0.y, row1.y, row2.y);
    vec3 toEye = Eye.xyz - foot;
    toEye = normalize(vec3(toEye.x, 0, toEye.z) + vec3(1e-5, 0, 0));
    vec3 right = cross(vec3(0, 1, 0), -toEye);
    world = foot + up * (_Size.z + _Size.y * position.y) + right * (_Size.x * position.x * length(up));
    normal = toEye;
    tangentWorld = vec4(right, 1);
    float heading = atan(dot(vec3(row0.x, row1.x, row2.x), toEye), dot(vec3(row0.z, row1.z, row2.z), toEye));
    uv.x = (uvIn.x + mod(floor(heading / 6.2831853 * 8 + 0.5), 8)) / 8;
}
#else
void surface(inout Surface s) {
    vec4 paint = texture(_MainTex, uv);
    // near ones show leaves and gaps, far ones a haze of both
    float sharp = mix(3, 1, clamp(textureQueryLod(_MainTex, uv).x * 0.5, 0, 1));
    s.alpha = thin(_MainTex, uv, clamp((paint.a - 0.4) * sharp + 0.4, 0, 1));
    // its own twigs would shade it
    s.albedo = 0.9 * paint.rgb / max(paint.a, 0.05);
#ifdef HAS_BumpMap
    vec4 shape = texture(_BumpMap, uv);
    vec3 n = shape.rgb / max(shape.a, 0.05) * 2 - 1;
    s.normal = normalize(vec3(n.x, n.y, max(n.z, 0.2)));
#endif
    s.smoothness = 0.05;
    s.through = vec3(0.1);
    // the card that the sun sees stands across this one
    s.airy = _Size.x * 0.5;
    weather(s, world, 0.35);
}
#endif
