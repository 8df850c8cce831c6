#shader Decal fade bent projected
#property color _Color 1 1 1 1
#property float _Metallic 0
#property float _Glossiness 0.2
#texture _MainTex
#include Lit

#ifdef VERTEX
flat out vec4 back0;
flat out vec4 back1;
flat out vec4 back2;

void bend(inout vec3 world, inout vec3 normal) {
    mat3 back = inverse(transpose(mat3(row0.xyz, row1.xyz, row2.xyz)));
    vec3 centre = back * vec3(row0.w, row1.w, row2.w);
    back0 = vec4(back[0].x, back[1].x, back[2].x, -centre.x);
    back1 = vec4(back[0].y, back[1].y, back[2].y, -centre.y);
    back2 = vec4(back[0].z, back[1].z, back[2].z, -centre.z);
}
#endif

#ifdef FRAGMENT
flat in vec4 back0;
flat in vec4 back1;
flat in vec4 back2;
#include Behind

float shown;

// finds the solid surface inside the box, and where on the picture it lies
void project() {
    float metres = behind();
    vec2 at = gl_FragCoord.xy * ScreenSize.zw * 2 - 1;
    float w = ViewToClip[2][3] == 0 ? 1 : metres;
    vec4 p = ClipToWorld * vec4(at * w, ViewToClip[2][2] * metres + ViewToClip[3][2], w);
    world = p.xyz / p.w;
    vec3 inside = vec3(dot(back0, vec4(world, 1)), dot(back1, vec4(world, 1)), dot(back2, vec4(world, 1)));
    normalWorld = normalize(cross(dFdx(world), dFdy(world)) + vec3(0, 1e-9, 0));
    if (dot(normalWorld, world - Eye.xyz) > 0) normalWorld = -normalWorld;
    // steep sides would show it stretched to nothing
    vec3 along = normalize(back2.xyz);
    shown = smoothstep(0.15, 0.4, -dot(along, normalWorld)) * smoothstep(0.5, 0.4, abs(inside.z));
    if (any(greaterThan(abs(inside), vec3(0.5)))) discard;
    uv = inside.xy + 0.5;
    tangentWorld = vec4(normalize(back0.xyz), 1);
    color = vec4(1);
}

void surface(inout Surface s) {
    vec4 paint = _Color;
#ifdef HAS_MainTex
    paint *= texture(_MainTex, uv);
#endif
    s.albedo = paint.rgb;
    s.alpha = paint.a * shown;
    s.metallic = _Metallic;
    s.smoothness = _Glossiness;
}
#endif
