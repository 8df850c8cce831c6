#shader Line unlit fade twosided bent
#property color _Color 1 1 1 1
#property float _Glow 1
// 1: what is finer than a pixel is as much paler
#property float _Fine 0
#texture _MainTex
#include Lit
#include Paint

#ifdef VERTEX
// each instance is a point: place and width, colour, its number and how many there are
void bend(inout vec3 world, inout vec3 normal) {
    int last = instance + int(row2.y - row2.x) - 1;
    int first = instance - int(row2.x);
    int at = min(position.y > 0 ? instance + 1 : instance, last);
    vec4 point = texelFetch(Instances, at * 4);
    vec3 along = texelFetch(Instances, min(at + 1, last) * 4).xyz - texelFetch(Instances, max(at - 1, first) * 4).xyz;
    vec3 away = point.xyz - Eye.xyz;
    vec3 side = cross(along, away);
    float wide = max(point.w, pixelAt(point.xyz));
    world = point.xyz + side * inversesqrt(max(dot(side, side), 1e-12)) * wide * position.x;
    normal = -away;
    uv = vec2(position.x + 0.5, (float(at - first)) / max(row2.y - 1, 1));
    color = texelFetch(Instances, at * 4 + 1);
    color.rgb *= _Glow;
    color.a *= mix(1, sqrt(point.w / wide), _Fine);
}
#endif

#ifdef FRAGMENT
void surface(inout Surface s) {
    vec4 paint = painted(uv);
    s.albedo = paint.rgb;
    s.alpha = paint.a;
}
#endif
