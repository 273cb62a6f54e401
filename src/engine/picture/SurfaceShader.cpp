/*
 * Gives the text of two shaders that share one vertex stage: the full surface and a plain white
 * outline of the same shape. The vertex stage first bends a point as cloth, then moves it with its
 * joints, then makes it larger with distance, and last puts it into the world. Because both kinds
 * run that same text, an outline waves, bends and grows just as its surface does. The fragment
 * stage colours the point step by step: fading, picture, dimples, hem, glass, light.
 */
#include "engine/picture/Material.h"

// The shader of things with a surface. Keywords: FLAT leaves out sun and sky, NOAIR the haze; DIMPLES sinks what the
// picture has darker into the surface. Ways of drawing: SKIN follows joints, CLOTH waves away from its left edge.
namespace engine {

namespace {

// Growth is the distance over grow.x, held between 1 and grow.y, and then raised to grow.z. With
// grow (100, 3, 0.5), a thing 400 feet away gets growth 3 and factor 1.73; grow.x of 0 keeps the
// factor at 1. The larger of this and the least size in pixels counts, but the height takes the
// factor alone when atLeast.z is 1. The 192 rows are enough for 64 joints. Dividing the slope by
// the squared length of each axis keeps it upright on a stretched surface; the fragment stage
// brings it back to length 1.
constexpr std::string_view surfaceVertex = R"(
layout(location = 0) in vec3 point;
layout(location = 1) in vec3 slope;
layout(location = 2) in vec2 coordinates;
layout(location = 3) in vec4 tint;
layout(location = 4) in vec4 joints;
layout(location = 5) in vec4 weights;  // 6: coordinates on a second picture, for shaders that have one
uniform mat4 place;
uniform vec4 grow;    // with the distance: from there on, at most, power; feet above what it rests on
uniform vec2 rise;    // feet that it hangs up something, and the power with which that grows
uniform vec3 atLeast; // pixels of the canvas, for a radius in feet; 1 when only width and depth grow
out vec3 at;
out vec3 normal;
out vec2 uv;
out vec4 shade;
out float foot;  // height at which it stands
#ifdef SKIN
uniform vec4 bones[192];  // three rows for each joint
vec3 moved(vec4 v) {
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 4; ++i) {
        int joint = int(joints[i] + 0.5) * 3;
        sum += weights[i] * vec3(dot(bones[joint], v), dot(bones[joint + 1], v), dot(bones[joint + 2], v));
    }
    return sum;
}
#endif
#ifdef CLOTH
uniform vec4 wave;  // height, waves over the cloth, speed, a number of its own
uniform vec2 hang;  // of the loose end: lengths of the cloth away from the fixed one, and heights below it
#endif

void main() {
    vec3 p = point, n = slope;
    float tone = 1.0;
#ifdef CLOTH
    float along = coordinates.x, turn = 6.2832 * (along * wave.y - sun.w * wave.z) + wave.w;
    float high = wave.x * along * (1.5 - 0.5 * along);
    p.x *= hang.x;
    p.y -= hang.y * along * (0.55 + 0.45 * along);  // steeper and steeper
    p.z += high * sin(turn);
    p.y -= high * (0.25 * along * (0.6 + 0.4 * sin(turn * 0.5 + 1.0)) + 0.35 * sin(turn + 0.8));
    n = normalize(n + vec3(high * cos(turn) * 6.2832 * wave.y, 0.0, 0.0));
    tone = 1.0 + 0.16 * cos(turn) * min(along * 2.0, 1.0);  // its folds, whatever the light
#endif
#ifdef SKIN
    p = moved(vec4(p, 1.0));
    n = moved(vec4(n, 0.0));
#endif
    vec3 middle = place[3].xyz;
    float far = length(eye.xyz - middle);
    float growth = grow.x > 0.0 ? clamp(far / grow.x, 1.0, grow.y) : 1.0;
    float factor = pow(growth, grow.z);
    float least = atLeast.x * eyeUp.w * (far * eye.w + eyeRight.w) / max(atLeast.y, 1e-4);
    vec3 size = vec3(max(factor, least));
    if (atLeast.z > 0.5) size.y = factor;
    at = middle + mat3(place) * (p * size) + vec3(0.0, grow.w * (size.x - 1.0) + rise.x * (pow(growth, rise.y) - 1.0), 0.0);
    // Stretched one way, a surface turns the other way.
    normal = mat3(place) * (n / vec3(dot(place[0].xyz, place[0].xyz), dot(place[1].xyz, place[1].xyz), dot(place[2].xyz, place[2].xyz)));
    uv = coordinates;
    foot = middle.y;
    shade = vec4(tint.rgb * tone, tint.a);
    gl_Position = toClip * vec4(at, 1.0);
})";

// With _Fade 0.3 the points with a grain from 0.7 up are drawn, with 0.7 those below it, so two
// such things fill the picture together without overlap. A hem has no edge at uv.x 0, where the
// cloth is fixed, and must not be over 0.28, or clamp gets its bounds the wrong way round. The
// side away from the sun keeps 0.74 - 0.42 = 0.32 of the sunlight. The least sun.y of 0.1 keeps a
// low sun from looking up the shade very far away; square.z of 0 means no shade.
constexpr std::string_view surfaceFragment = R"(
in vec3 at;
in vec3 normal;
in vec2 uv;
in vec4 shade;
out vec4 color_;
in float foot;
uniform sampler2D groundShade;  // from above: the sun's share and the sky's at each place of the ground
uniform vec4 square;       // its corner, and 1 / its side
uniform vec3 groundLight;  // what the ground throws back from below, over what everything gets: 0 is nothing
uniform float hem;   // share of a cloth's edges
uniform vec4 hemColor;
uniform float _Fade; // share of the points that are drawn; what fades in takes those that what fades out leaves
void main() {
    float grain = fract(dot(floor(gl_FragCoord.xy), vec2(0.7549, 0.5698)));
    if (_Fade < 0.5 ? grain < 1.0 - _Fade : grain >= _Fade) discard;
    vec4 result = painted(uv) * shade;
#ifdef DIMPLES
    // Of each hollow the side behind lies in the sun, and the side before it in the shade.
    vec2 towards = mat2(dFdx(uv), dFdy(uv)) * vec2(dot(sun.xyz, eyeRight.xyz), dot(sun.xyz, eyeUp.xyz));
    towards *= 0.008 / max(length(towards), 1e-6);
    float behind = bright(painted(uv - towards).rgb), before = bright(painted(uv + towards).rgb);
    float slope = (behind - before) / (behind + before + 0.01);
    result.rgb *= 1.0 + 3.0 * slope * (1.0 - smoothstep(0.12, 0.20, abs(slope)));  // what is steeper is the edge of a colour
#endif
    if (hem > 0.0) {
        float edge = min(min(uv.y, 1.0 - uv.y) / 0.66, 1.0 - uv.x);
        // Far away it stays wide enough to be seen: without it, red on green is nothing to one in twelve men.
        float pixel = fwidth(edge), soft = pixel * 0.7, wide = clamp(3.0 * eyeUp.w * pixel, hem, 0.28);
        result = mix(hemColor, result, smoothstep(wide - soft, wide + soft, edge));
    }
#ifdef GLASS
    // Denser where one looks along it: it is seen through, and still seen. What is opaque stays so.
    result.a = pow(result.a, mix(0.4, 1.3, abs(dot(normalize(normal), normalize(eye.xyz - at)))));
#endif
#ifndef FLAT
    vec3 n = normalize(normal) * (gl_FrontFacing != (eyeAhead.w > 0.5) ? 1.0 : -1.0);
    // Small things stand in the light of all that is around them: no side is dark.
    // Where the sunbeam through this point comes down is as much shade as here. A ball stays easy to find in it.
    vec2 below = at.xz - sun.xz / max(sun.y, 0.1) * (at.y - foot);
    vec2 open = square.z > 0.0 ? mix(vec2(0.8, 0.7), vec2(1.0), textureLod(groundShade, (below - square.xy) * square.z, 0.0).rg) : vec2(1.0);
    result.rgb *= skylight * (0.8 + 0.2 * n.y) * open.y + sunlight * clamp(0.74 + 0.42 * dot(n, sun.xyz), 0.0, 1.1) * open.x;
    result.rgb *= 1.0 + groundLight * (0.5 - 0.5 * n.y);
#endif
    color_ = finished(result, at);
})";

// A material asks for the shader by this string. Neither text declares painted, bright, finished,
// eye, sun or toClip, so these must stand before it when it is compiled.
const ShaderKind surface("surface", surfaceVertex, surfaceFragment);

// Only where it is, in white: for shades and other pictures of a shape.
constexpr std::string_view outlineFragment = R"(
in vec4 shade;
in vec2 uv;
out vec4 color_;
void main() { color_ = vec4(1.0, 1.0, 1.0, painted(uv).a * shade.a); })";
// The vertex stage also puts out at, normal and foot, which GLSL allows although this fragment
// stage reads none of them.
const ShaderKind outline("outline", surfaceVertex, outlineFragment);

}

}
