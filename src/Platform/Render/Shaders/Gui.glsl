// Screens: a rectangle for each piece, turned if it must be. PICTURES and CHOICES name as many pictures as the driver takes at once.
#ifdef VERTEX
layout(location = 0) in vec4 cornerAcross;
layout(location = 1) in vec2 down;
layout(location = 2) in vec4 source;
layout(location = 3) in uvec2 tintPicture;
layout(location = 4) in vec4 clip;
uniform vec2 screen;
out gl_PerVertex { vec4 gl_Position; float gl_ClipDistance[4]; };
out vec2 place;
out vec2 inside;
flat out vec2 size;
flat out vec4 tint;
flat out uint picture;
flat out uint light;
void main()
{
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    vec2 across = cornerAcross.zw;
    size = vec2(length(across), length(down));
    picture = tintPicture.y & 0xFFFFu;
    light = tintPicture.y >> 17;
    // slanted edges are softened: half a pixel more on every side
    bool soft = (tintPicture.y >> 16 & 1u) != 0u;
    vec2 more = soft ? (corner * 2.0 - 1.0) * 0.5 / max(size, 0.001) : vec2(0.0);
    vec2 at = corner + more;
    vec2 pixel = cornerAcross.xy + across * at.x + down * at.y;
    inside = soft ? at * size : vec2(-1.0);
    if (!soft) size = vec2(0.0);
    place = mix(source.xy, source.zw, soft ? clamp(at, 0.0, 1.0) : at);
    tint = unpackUnorm4x8(tintPicture.x);
    gl_Position = vec4(pixel * screen + vec2(-1.0, 1.0), 0.0, 1.0);
    gl_ClipDistance[0] = pixel.x - clip.x;
    gl_ClipDistance[1] = pixel.y - clip.y;
    gl_ClipDistance[2] = clip.z - pixel.x;
    gl_ClipDistance[3] = clip.w - pixel.y;
}
#endif

#ifdef FRAGMENT
PICTURES
in vec2 place;
in vec2 inside;
flat in vec2 size;
flat in vec4 tint;
flat in uint picture;
flat in uint light;
out vec4 shown;
void main()
{
    vec2 dx = dFdx(place), dy = dFdy(place);
    vec4 color = vec4(1.0);
    switch (picture)
    {
        CHOICES
    }
    // screens think in the colours of picture files
    if (light != 0u) color.rgb = mix(color.rgb * 12.92, 1.055 * pow(color.rgb, vec3(1.0 / 2.4)) - 0.055,
        step(0.0031308, color.rgb));
    color *= tint;
    if (size.x > 0.0)
    {
        vec2 edge = clamp(min(inside, size - inside) + 0.5, 0.0, 1.0);
        color.a *= edge.x * edge.y;
    }
    shown = color;
}
#endif
