// What every shader knows: the eye, the light, the air, and where its piece stands.

layout(std140) uniform Frame {
    mat4 ViewToClip;
    mat4 WorldToView;
    mat4 WorldToClip;
    mat4 ClipToWorld;
    mat4 WorldToShadow[4];
    vec4 ShadowReach;      // metres from the eye at which each cascade ends
    vec4 ShadowTexel;      // x size of one texel 0..1, y 1 where its edges are soft, z cascades, w strength
    vec4 Eye;              // w near
    vec4 ScreenSize;       // xy pixels, zw 1 / pixels
    vec4 SunDirection;     // toward the sun, w far
    vec4 SunLight;
    vec4 SecondDirection;
    vec4 SecondLight;
    vec4 AmbientSky;
    vec4 AmbientMiddle;
    vec4 AmbientGround;
    vec4 FogColor;         // w 0 none, 1 linear, 2 exponential, 3 squared
    vec4 FogReach;         // x density, y start, z end, w samples of a pixel, 0 where it has but one
    vec4 Film;             // x brightness, y seconds, z lamps, w cells of the lamp grid for each doubling of the distance
    vec4 LampCells;        // tiles across, tiles up, slices, nearest distance
    vec4 Clouds;           // xy how far they have drifted, z share of the sun that they let through
    vec4 Globals[16];      // what the game sets for all shaders by name
};

// soft spots that repeat at 1: x coarse, y finer, z finest, w lumps side by side
uniform sampler2D Noise;

#ifdef VERTEX
uniform samplerBuffer Instances;
layout(location = 9) in int instance;

vec4 row0, row1, row2, extra;

void placeInstance() {
    int at = instance * 4;
    row0 = texelFetch(Instances, at);
    row1 = texelFetch(Instances, at + 1);
    row2 = texelFetch(Instances, at + 2);
    extra = texelFetch(Instances, at + 3);
}

vec3 place(vec3 point) {
    vec4 p = vec4(point, 1);
    return vec3(dot(row0, p), dot(row1, p), dot(row2, p));
}

vec3 turn(vec3 direction) {
    return vec3(dot(row0.xyz, direction), dot(row1.xyz, direction), dot(row2.xyz, direction));
}

// normals stay upright on stretched and mirrored pieces
vec3 turnNormal(vec3 normal) {
    vec3 across = cross(row1.xyz, row2.xyz);
    float side = sign(dot(row0.xyz, across));
    return side * vec3(dot(across, normal), dot(cross(row2.xyz, row0.xyz), normal), dot(cross(row0.xyz, row1.xyz), normal));
}

vec4 toClip(vec3 world) { return WorldToClip * vec4(world, 1); }

// how wide one pixel is at this place, in metres
float pixelAt(vec3 world) { return toClip(world).w * 2 / (ViewToClip[1][1] * ScreenSize.y); }
#endif

#ifdef FRAGMENT
// where depth can't run from 1 to 0, its logarithm takes its place: far things would flicker otherwise. Not without perspective
void writeDepth() {
#ifdef LOG_DEPTH
    float depth = 1 - log2(1 + 1 / gl_FragCoord.w) / log2(1 + SunDirection.w);
    bool parallel = WorldToClip[0][3] == 0 && WorldToClip[1][3] == 0 && WorldToClip[2][3] == 0;
    // what is held has a range of its own
    gl_FragDepth = parallel ? gl_FragCoord.z : gl_DepthRange.near + gl_DepthRange.diff * depth;
#endif
}
#endif

vec3 encoded(vec3 light) {
    light = max(light, vec3(0));
    return mix(light * 12.92, 1.055 * pow(light, vec3(1 / 2.4)) - 0.055, step(vec3(0.0031308), light));
}

vec3 ambient(vec3 direction) {
    float up = direction.y;
    return up > 0 ? mix(AmbientMiddle.rgb, AmbientSky.rgb, up) : mix(AmbientMiddle.rgb, AmbientGround.rgb, -up);
}

// how much of what lies this far away still reaches the eye
float clearness(float metres) {
    int kind = int(FogColor.w);
    if (kind == 0) return 1.0;
    if (kind == 1) return clamp((FogReach.z - metres) / max(FogReach.z - FogReach.y, 0.001), 0, 1);
    float thick = metres * FogReach.x;
    return exp(kind == 2 ? -thick : -thick * thick);
}

// air and dust are warm before the sun, grey and cool away from it
vec3 sunward(vec3 color, vec3 way) {
    vec3 grey = dot(color, vec3(0.3, 0.6, 0.1)) * vec3(0.83, 0.985, 1.11);
    return mix(grey, color * 1.05, smoothstep(-0.5, 1, dot(way, SunDirection.xyz)) * (1 - 0.6 * SunDirection.y));
}

// what the air shows instead
vec3 haze(vec3 way) {
    float glow = max(dot(way, SunDirection.xyz), 0), glow4 = glow * glow * glow * glow, glow8 = glow4 * glow4;
    // by moonlight it is a little paler than what stands in it
    return sunward(FogColor.rgb, way) + SunLight.rgb * 0.025
        + FogColor.rgb * SunLight.rgb * (0.07 + 0.2 * glow * glow * glow + 0.4 * glow8 * glow8 * glow8 * glow8 * glow8);
}
