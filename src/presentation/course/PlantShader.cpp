/*
 * Holds the GLSL text that places, lights and colours trees and bushes. The vertex stage joins a
 * mesh point (locations 0 to 3) with the values of one plant (4 to 6), moves it about the plant's
 * foot and works out a brightness that knows nothing of single leaves. The fragment stage adds the
 * leaf picture to that brightness and turns the sum into colours. Both stages must be compiled
 * with the same set of CARD, LEAVES and FADING, or their ins and outs do not match. LEAVES cannot
 * go with CARD, as it needs `far` and `own` from the other branch.
 */
#include "presentation/course/PlantRenderer.h"

namespace Game {

// Sway grows with the square of the height in the tree, so the foot stands still. `vector * turn`
// undoes the turn, which gives the eye as the crown sees it. `behind` touches only shelves whose
// bottom lies lower than one foot under the plant's, as in a grove's outer rows. For LEAVES,
// `whole` 0.2 gives a `bare` of 0.69, so only bright leaves stay; from about 1.3 on it is negative
// and nothing is cut. With FADING, look.w carries two values: 1.4 is a golden tree of which 0.4 is
// left, so what is left must stay below 1.
const std::string_view plantVertex = R"(
layout(location = 0) in vec3 point;
layout(location = 1) in vec3 slope;
layout(location = 2) in vec2 corner;
layout(location = 3) in vec4 part;   // height in the shelf, height in the tree, tone, leaf
layout(location = 4) in vec4 foot;
layout(location = 5) in vec4 look;
layout(location = 6) in float ownLight;
uniform vec4 _GlobalWindDir;  // see WindManager
uniform float _GlobalWindStrength;
uniform vec4 _BirdShake;      // see FlockTreeScatter
out vec4 lit;       // brightness without the leaves, leaf, golden, tint
out float brightness;
out vec4 hidden;
#ifdef CARD
out vec2 leaves;
#else
out vec3 leaves;
out vec3 faces;
#endif
#ifdef LEAVES
out float bare;
out float side;
#endif
#ifdef FADING
flat out float left;
#endif

void main() {
    mat2 turn = mat2(look.y, look.x, -look.x, look.y);
    vec3 from = point;
    from.xz = turn * from.xz;
    vec3 normal = slope;
    vec3 place;
#ifdef CARD
    vec3 toEye = normalize(eye.xyz - foot.xyz);
    float above = max(toEye.y, 0.0);
    toEye = normalize(vec3(toEye.x, 0.0, toEye.z));
    vec3 right = vec3(-toEye.z, 0.0, toEye.x);
    normal = right * slope.x + vec3(0.0, slope.y, 0.0) + toEye * slope.z;
    // It leans back from an eye high above, which would see its edge.
    vec3 upright = normalize(vec3(0.0, 1.0, 0.0) - toEye * above * 0.7);
    // A grove's low crowns on its far side are hidden, but from above: they shrink to nothing, which costs nothing.
    float behind = point.y < -1.0 ? smoothstep(2.0, 4.0, -point.z * (toEye.xz * turn).y) * (1.0 - smoothstep(0.1, 0.2, above)) : 0.0;
    vec2 edge = corner * (1.0 - behind);
    // Half a foot between shelves of one depth, or they flicker.
    place = foot.xyz + (vec3(from.x, 0.0, from.z) + right * edge.x + upright * (from.y + edge.y) +
                        toEye * part.z * 0.5) * foot.w;
    leaves = (vec2(dot(from, right) + corner.x, point.y + corner.y) + part.z * 37.0) / 15.0 + look.xy;
#else
    normal.xz = turn * normal.xz;
    // Every shelf has its own time. Still air moves a crown by a hand's width.
    vec2 sway = vec2(0.22, 0.13) + _GlobalWindDir.xz * _GlobalWindStrength;
    from.xz += sway * (part.y * part.y * sin(sun.w * 1.3 + part.z * 3.0 + foot.x * 0.05));
    float shaken = _BirdShake.w * part.y * step(distance(foot.xz, _BirdShake.xy), _BirdShake.z);
    from.xz += shaken * vec2(sin(sun.w * 21.0 + part.z * 9.0), cos(sun.w * 17.0 + part.z * 7.0));
    place = foot.xyz + from * foot.w;
    leaves = (point + part.z * 37.0) / 15.0 + look.xyx;
    vec3 toEye = eye.xyz - place;
    float far = length(toEye);
    toEye /= far;
    vec3 own = vec3(toEye.xz * turn, toEye.y).xzy;  // as the crown itself is turned
    faces = own * own;
#endif
#ifdef LEAVES
    // A crown ends in leaves where it turns away from the eye, and at its hem. From below, only that of the far side is an
    // end: on this side the underside goes on from it.
    float facing = dot(normal, toEye), goesOn = facing > 0.0 ? max(-toEye.y, 0.0) * 30.0 : 0.0;
    float whole = part.x < 0.0 ? 6.0 : clamp(min(facing / 0.45, part.x / 0.18 + goesOn), 0.0, 6.0);
    float frayed = part.w * (1.0 - smoothstep(0.11, 0.16, far * eye.w));  // from afar no leaf is seen
    bare = mix(-1.0, 0.81 - 0.62 * whole, frayed);
    side = own.x * own.x / max(dot(own.xz, own.xz), 1e-4);
#endif
    float sunny = dot(normal, sun.xyz) * daylight.w;
    float l = part.w > 0.5 ? 0.30 + 0.42 * sunny + 0.30 * part.x + 0.07 * (part.z - 0.5) + 0.08 * (part.y - 0.5)
                           : 0.15 + 0.75 * max(sunny, 0.0) - 0.35 * smoothstep(0.25, 0.6, part.y);
    lit = vec4(l, part.w, look.w, look.z);
    brightness = ownLight;
#ifdef FADING
    lit.z = floor(look.w);
    left = fract(look.w);
#endif
    hidden = airBefore(place);
    gl_Position = toClip * vec4(place, 1.0);
})";

// A leaf value of 0.5 leaves the brightness as it is; one of 1 adds 0.315. The result then picks
// among three colours, dark to middle up to 0.50 and middle to high up to 0.86. A golden tree
// skips the tint; for others its sign picks a warm or a cool lean, and its size how much of it,
// 0.42 at a tint of 1. Wood takes its own two colours. The `faces` weights are squares of a
// direction of length one and so add up to 1. Haze comes last, over the plant's own light.
const std::string_view plantFragment = R"(
in vec4 lit;
in float brightness;
in vec4 hidden;
uniform sampler2D blades;
#ifdef CARD
in vec2 leaves;
float foliage() { return texture(blades, leaves).a; }
#else
in vec3 leaves;
in vec3 faces;
#ifdef LEAVES
in float bare;  // only leaves brighter than this are there
in float side;  // 1: seen along x, 0: along z. From near by nobody sees crowns from above
float foliage() { return mix(texture(blades, leaves.xy).a, texture(blades, leaves.zy).a, side); }
#else
// Seen along each axis, as far as the eye does: leaves are nowhere stretched, nor narrow where the crown turns away.
float foliage() { return dot(vec3(texture(blades, leaves.zy).a, texture(blades, leaves.xz).a, texture(blades, leaves.xy).a), faces); }
#endif
#endif
#ifdef FADING
flat in float left;
#else
const float left = 1.0;
#endif
out vec4 color;
void main() {
    vec3 result;
    float leaf = foliage();
#ifdef LEAVES
    if (leaf < bare) discard;
#endif
    if (lit.y > 0.5) {
        float l = lit.x + 0.42 * 1.5 * (leaf - 0.5);
        float low = smoothstep(0.08, 0.50, l), high = smoothstep(0.50, 0.86, l);
        if (lit.z > 0.5) {
            result = mix(mix(#96583F, #EDA245, low), #FFDC8E, high);
        } else {
            result = mix(mix(#2C5E58, #74A350, low), #C3CF62, high);
            vec3 lean = lit.w > 0.0 ? #E2D27A : #58946C;
            result = mix(result, lean * (0.30 + 0.75 * l), abs(lit.w) * 0.42);
        }
    } else {
        result = mix(#5A4A52, #CFA480, clamp(lit.x, 0.0, 1.0));
    }
    color = vec4(shown(mix(result * brightness, hidden.rgb, hidden.a)), left);
})";

}
