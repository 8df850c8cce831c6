// Bends the corners of what soldiers wear by their bones, once a frame; the results are drawn as often as needed.
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 tangent;
layout(location = 3) in uvec2 color;     // passes through as it is
layout(location = 4) in vec2 uv;
layout(location = 7) in uvec4 bones;
layout(location = 8) in vec4 weights;    // the strongest first

layout(location = 5) in int firstBone;    // where those of its soldier begin

uniform samplerBuffer Bones;
uniform int MostBones;

out vec3 bentPosition;
flat out uvec2 bentNormal;
flat out uvec2 bentTangent;
flat out uvec2 bentColor;
out vec2 bentUv;

vec4 row0, row1, row2;

void add(uint bone, float weight) {
    int at = (firstBone + int(bone)) * 3;
    row0 += texelFetch(Bones, at) * weight;
    row1 += texelFetch(Bones, at + 1) * weight;
    row2 += texelFetch(Bones, at + 2) * weight;
}

uint whole(float value) { return uint(int(round(clamp(value, -1, 1) * 32767))) & 0xFFFFu; }

uvec2 direction16(vec3 direction, float w) {
    vec3 d = normalize(vec3(dot(row0.xyz, direction), dot(row1.xyz, direction), dot(row2.xyz, direction)) + vec3(0, 1e-12, 0));
    return uvec2(whole(d.x) | whole(d.y) << 16, whole(d.z) | whole(w) << 16);
}

void main() {
    row0 = row1 = row2 = vec4(0);
    vec4 w = MostBones < 4 ? vec4(weights.xy, 0, 0) : weights;
    // a sum that is off by a hair moves a corner by centimetres, far from the middle of the world
    w /= max(w.x + w.y + w.z + w.w, 1e-6);
    add(bones.x, w.x);
    if (w.y > 0) add(bones.y, w.y);
    if (w.z > 0) add(bones.z, w.z);
    if (w.w > 0) add(bones.w, w.w);
    vec4 p = vec4(position, 1);
    bentPosition = vec3(dot(row0, p), dot(row1, p), dot(row2, p));
    bentNormal = direction16(normal.xyz, 0);
    bentTangent = direction16(tangent.xyz, tangent.w);
    bentColor = color;
    bentUv = uv;
}
