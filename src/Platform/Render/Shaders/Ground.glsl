#shader Lorvex/Ground
#property float _Tile 3.5
#property float _UseD 0
#property float _UseUV 0
#property color _Color 1 1 1 1
#texture _TexA
#texture _TexB
#texture _TexC
#texture _TexD
#texture _NorA
#texture _NorB
#texture _NorC
#texture _NorD
#include Lit
#include Weather

// Vertex colour: how much mud (r), earth (g), stones (b), and how dry it is (a).
// Second uv: how much green (x) and straw (y) grows on it.
#ifdef FRAGMENT
vec2 tiled;

// the same picture, looked at twice in different sizes: no repeats to be seen from a hill
#define LAYER(picture) mix(texture(picture, tiled), texture(picture, tiled.yx * vec2(-0.23, 0.23)), farther)

void surface(inout Surface s) {
    tiled = _UseUV > 0 ? uv * 4 / _Tile : world.xz / _Tile;
    float metres = distance(world, Eye.xyz);
    float farther = 0.25 + 0.45 * smoothstep(8, 60, metres);
    vec4 spots = texture(Noise, world.xz * 0.013);

    // what is higher pushes through what is lower: stones out of mud, not a grey mix of both
    vec4 amount = vec4(color.rgb, _UseD * clamp(uv2.x + uv2.y, 0, 1) * 1.6);
    amount.rgb *= 1 - 0.85 * clamp(amount.a, 0, 1);
    vec4 paint[4] = vec4[4](vec4(0.11, 0.085, 0.06, 0.5), vec4(0.17, 0.13, 0.09, 0.5), vec4(0.24, 0.22, 0.19, 0.5), vec4(0.2, 0.19, 0.09, 0.5));
#ifdef HAS_TexA
    if (amount.r > 0.01) paint[0] = LAYER(_TexA);
#endif
#ifdef HAS_TexB
    if (amount.g > 0.01) paint[1] = LAYER(_TexB);
#endif
#ifdef HAS_TexC
    if (amount.b > 0.01) paint[2] = LAYER(_TexC);
#endif
#ifdef HAS_TexD
    if (amount.a > 0.01) paint[3] = LAYER(_TexD);
#endif
    vec4 bright = vec4(dot(paint[0].rgb, vec3(1)), dot(paint[1].rgb, vec3(1)), dot(paint[2].rgb, vec3(1)), dot(paint[3].rgb, vec3(1)));
    vec4 height = amount * (0.55 + bright);
    float top = max(max(height.r, height.g), max(height.b, height.a));
    vec4 share = max(height - top * 0.55, 0);
    share /= share.r + share.g + share.b + share.a + 1e-5;

    s.albedo = paint[0].rgb * share.r + paint[1].rgb * share.g + paint[2].rgb * share.b;
    // straw is yellow, fresh growth is green; both pale in autumn
    vec3 growth = paint[3].rgb * mix(vec3(1), vec3(1.35, 1.12, 0.72), uv2.y / (uv2.x + uv2.y + 0.01));
    s.albedo += growth * share.a;
    s.albedo *= _Color.rgb * (0.78 + 0.44 * spots.x);

#if defined(HAS_NorA) || defined(HAS_NorB) || defined(HAS_NorC) || defined(HAS_NorD)
    if (metres < 60) {
        vec3 normal = vec3(0, 0, 0.001);
#ifdef HAS_NorA
        if (share.r > 0.02) normal += (texture(_NorA, tiled).xyz * 2 - 1) * share.r;
#endif
#ifdef HAS_NorB
        if (share.g > 0.02) normal += (texture(_NorB, tiled).xyz * 2 - 1) * share.g;
#endif
#ifdef HAS_NorC
        if (share.b > 0.02) normal += (texture(_NorC, tiled).xyz * 2 - 1) * share.b;
#endif
#ifdef HAS_NorD
        if (share.a > 0.02) normal += (texture(_NorD, tiled).xyz * 2 - 1) * share.a;
#endif
        normal.xy *= 1 - smoothstep(25, 60, metres);
        s.normal = normalize(normal);
    }
#endif

    // wet hollows: darker, and they shine; water stands where it is lowest
    float wet = 1 - color.a;
    s.albedo *= mix(1, 0.5, wet);
    s.smoothness = 0.06 + 0.5 * wet * (1 - share.b * 0.5);
    float level = normalize(normalWorld).y;
    weather(s, world, level * level);
    float puddle = smoothstep(0.55, 0.75, max(wet, _LXWet * 0.62) * (0.7 + 0.6 * spots.y)) * step(0.97, level);
    s.smoothness = mix(s.smoothness, 0.94, puddle);
    s.normal = normalize(mix(s.normal, vec3(0, 0, 1), puddle * 0.85));
}
#endif
