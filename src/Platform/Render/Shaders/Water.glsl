#shader Lorvex/Water fade soft mirror
#property color _Color 0.11 0.088 0.06 1
#property float _Clear 0.35
#include Lit
#include Weather

#ifdef FRAGMENT
#ifdef BEHIND
#include Behind
#endif

// Still, muddy water: at its edge the ground shows through, over the deep it mirrors the sky; in frost it is ice.
void surface(inout Surface s) {
    vec3 away = world - Eye.xyz;
    float metres = length(away);
    vec3 toEye = -away / metres;
    // how much water the eye looks through, and how deep it is there: corners know it roughly
    float deep = color.r, steep = max(toEye.y, 0.05);
    float through = deep / steep;
    float frozen = _LXWinter * step(0.001, _LXSnow);
#ifdef BEHIND
    float here = 1 / gl_FragCoord.w;
    through = max(behind() - here, 0) * metres / here;
    // ice lies on the ground
    if (frozen == 0) deep = through * steep;
#endif

    // wind only wrinkles it; rain leaves rings
    vec2 wide = texture(Noise, world.xz * 0.35 + Film.y * 0.02).xy + texture(Noise, world.zx * 0.5 - Film.y * 0.025).yz - 1;
    vec2 wrinkles = wide * 0.025 * (1 - frozen);
    if (_LXRain > 0 && metres < 18) wrinkles += rings(world.xz) * 0.3 * smoothstep(18, 6, metres) * (1 - frozen);
    s.normal = normalize(vec3(wrinkles, 1));

    float rim = pow(1 - max(toEye.y, 0), 5);
    float mud = 1 - exp(-through / _Clear);
    s.albedo = _Color.rgb * (0.8 + 0.5 * texture(Noise, world.xz * 0.2).z);
    s.smoothness = 0.97;
    s.alpha = max(mud, rim) * smoothstep(0, 0.015, deep);
    // the sky in it is what one takes for water: a little more of it than there would be
    if (frozen == 0) s.mirror = 0.75 * pow(1 - max(toEye.y, 0), 3);

    // ice is grey and has cracks and air under it; the wind has left snow on it, most at its ragged rim
    if (frozen > 0) {
        vec4 spots = texture(Noise, world.xz * 0.17);
        float crack = smoothstep(0.012, 0, abs(spots.y - 0.5) * 0.5) * 0.5;
        s.albedo = mix(vec3(0.12, 0.135, 0.145), vec3(0.27, 0.3, 0.32), spots.x * 0.6 + crack);
        s.smoothness = 0.72 - 0.3 * spots.x;
        deep += 0.07 * (texture(Noise, world.xz * 0.9).y - 0.6);
        s.alpha = smoothstep(0, 0.03, deep);
        bury(s, fallen(world, 0.36 + 0.6 * smoothstep(0.14, 0.02, deep)));
    }
}
#endif
