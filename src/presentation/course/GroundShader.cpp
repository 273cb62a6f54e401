/*
 * Holds the ground's two shaders as text, which `GroundRenderer::makePrograms` builds once for
 * each set of keywords. The vertex shader passes on place, normal and cloud shade; the fragment
 * shader reads distances to all outlines from textures, lays the surfaces over each other, lights
 * them and adds haze. The text is not complete GLSL: it uses names it does not declare, such as
 * `noise`, `sun` and `cover`, and writes colours as #B9A85C, so it has to pass through
 * `sceneShader` first. Globals carry the state between the fragment functions, which makes the
 * order of calls in `main` part of the design.
 */
#include "presentation/course/GroundRenderer.h"

namespace Game {

const std::string_view groundVertex = R"(
layout(location = 0) in vec3 point;
layout(location = 1) in vec3 slope;
layout(location = 2) in vec2 onWay;
uniform vec4 clouds;  // how far they have drifted; what they take of the sun; 1 / their size
uniform sampler2D shades;  // a picture of them, on some holes
out float sunlit;     // what clouds let through: soft enough to be looked up here
out vec3 place;
out vec3 faceNormal;
out vec2 way;
out vec2 waves;       // where the widest patches are looked up: by themselves they have straight sides
void main() {
    place = point;
    faceNormal = slope;
    way = onWay;
    waves = (point.xz + 45.0 * (textureLod(noise, point.zx / 170.0, 0.0).gb - 0.5)) / 310.0;
    sunlit = 1.0;
    if (clouds.z > 0.0) {
        vec2 sky = (point.xz - clouds.xy) * clouds.w;
        float veil = 0.62 * textureLod(noise, sky / 3400.0, 0.0).r + 0.38 * textureLod(noise, sky.yx / 1900.0, 0.0).g;
        bool isPainted = textureSize(shades, 0).x > 1;
        sunlit -= clouds.z * (isPainted ? textureLod(shades, sky / 2400.0, 0.0).r : smoothstep(0.49, 0.60, veil));
    }
    gl_Position = toClip * vec4(point, 1.0);
})";

// `readPlace` comes before `readGrass`, which needs `pixel`. Distances are negative inside an
// outline; OUTER leaves them at 160, far from everything. Surfaces raise `mown`, which then holds
// back shore and rock and thickens the dew, so those come later. Path and sand follow the light
// and bring their own, as no dew lies on them. `uv` adds half a texel because point 0 sits in the
// middle of its texel. `stripes` repeats after two widths: at a width of 15, 0 gives 1, 7.5 gives
// 0.5 and 15 gives 0; once a pixel covers half a width, it stays at 0.5 instead of flickering.
const std::string_view groundFragment = R"(
in vec3 place;
in vec3 faceNormal;
in float sunlit;
in vec2 waves;
in vec2 way;           // feet from the cup along the line of play, and beside it
out vec4 color;
uniform sampler2D outlines;  // signed feet to fairway, green, bunker, water
uniform sampler2D slopes;    // to tee and path; the ground's slope along x and z
uniform sampler2D turf;      // tufts, patches, the unevenness of borders, clumps
uniform sampler2D blades;    // only with NEAR: of fairway, green and rough
uniform sampler2D shade;     // what the sun reaches, and how much sky is open
uniform sampler2D groves;    // only with OUTER: what they take of the sun
uniform vec4 land;           // where that picture lies: corner, 1 / side
uniform vec4 square;         // corner, 1 / side, points in a row
uniform vec2 mower;          // cosine and sine of its way across the line of play

// 0 and 1 in turn, with soft borders; even before it gets narrower than two pixels.
float stripes(float at, float width) {
    float pixel = fwidth(at) / width;
    float wave = abs(fract(at / width * 0.5) * 2.0 - 1.0);
    float soft = 0.10 + 0.5 * pixel;
    return mix(smoothstep(0.5 - soft, 0.5 + soft, wave), 0.5, smoothstep(0.22, 0.5, pixel));
}

// --- the place, as all surfaces read it

// Signed feet to their outlines. OUTER has none of them.
float fairway = 160.0, green = 160.0, bunker = 160.0, lake = 160.0, tee = 160.0, path = 160.0;
vec3 normal, toEye;
vec2 open;                   // how much of the sun and of the sky reaches it
float pixel, soft;           // feet that a pixel covers, and over which an outline is soft there
vec4 grass, wide, patchy;    // the turf; patches of some 75 ft; what each kind of grass makes of both
float wobble;                // of borders, -1 to 1
float fine, tall, stone;     // unevenness: of mown grass, of what nobody mows (its blades are the strongest), of stone
vec3 blade = vec3(0.0);      // of fairway, green and rough
float near = 0.0;            // 1: the eye tells blades apart
float blur = 1.0, frayed = 0.0;  // of edges: near the eye they are made of blades

// What the surfaces leave to the light.
float mown = 0.0, isGreen = 0.0, isRock = 0.0;

#ifdef FELT
uniform vec3 rails;  // how wide they are, how high over the felt, and how high the felt lies over the lawn

// What the sun and the sky reach beside a rail.
vec2 besideRail(vec2 uv) {
    bool isFelt = green < 0.12;  // it goes on below the rails
    vec2 perFoot = sun.xz / sun.y * square.z;  // the way towards the sun, for each foot that its beam rises
    float high = isFelt ? rails.y : rails.y + rails.z, beyond = isFelt ? 0.0 : rails.x;
    float end = texture(outlines, uv + perFoot * high).y, half_ = texture(outlines, uv + perFoot * high * 0.5).y;
    float lit = isFelt ? 1.0 - smoothstep(-0.05, 0.05, max(end, half_)) : smoothstep(beyond - 0.05, beyond + 0.08, min(end, half_));
    float distance = isFelt ? -green : green - beyond;
    return vec2(lit, mix(0.78, 1.0, smoothstep(0.0, 0.35, distance)));
}
#endif

void readPlace() {
#ifdef OUTER
    normal = normalize(faceNormal);
    open = vec2(1.0 - textureLod(groves, (place.xz - land.xy) * land.z, 0.0).r, 1.0);
#else
    vec2 at = (place.xz - square.xy) * square.z;
    // The first point of the picture lies in the middle of its first texel.
    vec2 uv = at + 0.5 / square.w;
    vec4 one = texture(outlines, uv), two = texture(slopes, uv);
    fairway = one.x, green = one.y, bunker = one.z, lake = one.w, tee = two.x, path = two.y;
    vec2 fromMiddle = abs(at - 0.5);
    float inside = 1.0 - smoothstep(0.49, 0.498, max(fromMiddle.x, fromMiddle.y));
    open = mix(vec2(1.0), texture(shade, at).rg, inside);
#ifdef FELT
    normal = normalize(faceNormal);
    if (green < 3.0) open *= besideRail(uv);
#else
    normal = normalize(mix(faceNormal, vec3(-two.z, 1.0, -two.w), inside));
#endif
#endif
    open.r *= sunlit;

    toEye = place - eye.xyz;  // the same sum as for the air
    float far = length(toEye);
    toEye /= -far;
    pixel = far * eye.w + eyeRight.w;
    soft = 0.6 * pixel * min(1.0 / max(dot(normal, toEye), 0.05), 5.0);
}

void readGrass() {
    grass = texture(turf, (place.xz * mat2(0.8, 0.6, -0.6, 0.8)) / 128.0);
    wide = texture(noise, waves);
    wobble = grass.b * 2.0 - 1.0;
    patchy = vec4(0.65 * grass.g + 0.35 * wide.r, 0.65 * grass.g + 0.35 * wide.b, grass.g, 0.7 * grass.b + 0.3 * wide.a);
    // Tufts, and clumps of some feet from afar.
    float clumps = smoothstep(0.08, 0.35, pixel);
    fine = tall = stone = (mix(grass.r, grass.a, clumps) * 2.0 - 1.0) * (1.0 - 0.4 * clumps);
#ifdef NEAR
    // Two sizes and directions of blades: nobody sees a pattern. Where a point holds several of them, they show none, and
    // the second ones are tussocks instead, which only the rough has.
    float tussocks = step(0.03, pixel), share = 0.8 * abs(2.0 * smoothstep(0.015, 0.045, pixel) - 1.0);
    blade = 1.2 * texture(blades, place.xz * mat2(0.9, 0.44, -0.44, 0.9) / 2.3, -0.5).rgb - 0.6;
    vec3 second = texture(blades, place.xz * mat2(-0.47, 0.88, -0.88, -0.47) / mix(3.7, 14.0, tussocks), -0.5).rgb - 0.5;
    blade += share * second * vec3(vec2(1.0 - tussocks), 1.0 + 0.5 * tussocks);
    near = 1.0 - smoothstep(0.03, 0.098, pixel);
    float tufted = 1.0 - smoothstep(0.07, 0.098, pixel);
    blade *= vec3(vec2(near), tufted);
    // Calmer right before the eye, where single blades would look like strewn paper.
    tall = mix(fine, 0.3 * fine + mix(1.3, 2.4, smoothstep(0.003, 0.012, pixel)) * blade.b, tufted);
    fine = mix(fine, 0.3 * fine + 1.2 * blade.b, tufted);
    blur -= 0.75 * near;
    frayed = 0.4 * near * blade.b;
#endif
    float calm = mix(1.0, 0.6, smoothstep(0.03, 0.1, pixel));  // where blades run together, they calm down
    fine *= calm;
    tall *= calm;
}

// --- the surfaces: each lies over those before it

// The further from play, the wilder.
vec3 strawAndWoods() {
    vec3 straw = mix(#B9A85C, #D3BE74, smoothstep(0.3, 0.7, patchy.g + 0.3 * fine));
    float greener = wide.g + 0.5 * (wide.a - 0.5) + 0.35 * (grass.g - 0.5);
    straw = mix(straw, #9AA257, smoothstep(0.48, 0.7, greener) * 0.8);
    vec3 woods = mix(#6F8F4C, #8C9C52, smoothstep(0.35, 0.65, patchy.r));
    float play = min(min(fairway, green), tee);
    return mix(straw, woods, smoothstep(95.0, 150.0, play + wobble * 14.0)) * (1.0 + 0.34 * tall);
}

// Mown, too, though seldom: its bands are faint.
vec3 withRough(vec3 ground, float mowing) {
    float rough = min(min(fairway - 34.0, tee - 14.0), path - 16.0);
    vec3 cut = mix(#5F9249, #76A450, smoothstep(0.1, 0.9, patchy.a + 0.25 * fine)) * (0.86 + 0.28 * mowing + 0.34 * fine);
    return mix(ground, cut, cover(3.0 + soft, rough + wobble * 10.0));
}

vec3 withFairway(vec3 ground, float mowing) {
    float isFairway = cover(0.7 * blur + soft, fairway + frayed);
    mown = max(mown, isFairway);
    return mix(ground, mix(#74A846, #AFD166, mowing) * (1.0 + 0.07 * fine + 0.55 * blade.r), isFairway);
}

vec3 withTee(vec3 ground, float mowing) {
    float isTee = cover(0.5 * blur + soft, tee + frayed);
    mown = max(mown, isTee);
    return mix(ground, mix(#8FC45A, #A9D470, mowing) * (1.0 + 0.05 * fine + 0.4 * blade.g), isTee);
}

#ifdef FELT
// Cloth in lengths of a yard, woven finely. No dew lies on it.
vec3 withGreen(vec3 ground, float mowing) {
    isGreen = cover(0.02 + soft, green - 0.12);
    mown *= 1.0 - 0.75 * isGreen;
    float weave = 0.6 * texture(noise, place.xz * 6.1).r + texture(noise, place.zx * 9.7).a - 0.8;
    return mix(ground, mix(#3C8C6A, #489A76, stripes(way.x, 3.0)) * (1.0 + 0.13 * weave), isGreen);
}
#else
vec3 withGreen(vec3 ground, float mowing) {
    vec3 fringe = #78B054 * (1.0 + 0.05 * fine + 0.5 * blade.r);
    ground = mix(ground, fringe, cover(0.5 * blur + soft, green - 4.5 + frayed));
    isGreen = cover(0.3 * blur + soft, green + 0.6 * frayed);
    mown = max(mown, isGreen);
    return mix(ground, mix(#9DCD76, #B3DB8A, mowing) * (1.0 + 0.03 * fine + 0.3 * blade.g), isGreen);
}
#endif

vec3 withShore(vec3 ground) {
    float shore = (1.0 - smoothstep(0.9, 1.9, place.y - water.x + wobble * 0.5)) * step(lake, 60.0);
    return mix(ground, #8C9A6A * (1.0 + 0.2 * fine), shore * (1.0 - mown));
}

vec3 withRock(vec3 ground) {
    isRock = (1.0 - smoothstep(0.62, 0.80, normal.y)) * (1.0 - mown);
    if (isRock > 0.0) {
        isRock = smoothstep(0.3, 0.7, isRock + 0.3 * wobble);  // grass hangs over it, and no veil lies between them
        vec2 wall = vec2(place.x + place.z, place.y);
        float level = texture(noise, wall / vec2(130.0, 11.0)).r, grain = texture(noise, wall / vec2(31.0, 5.0)).g - 0.5;
        level = mix(level, 0.5, 0.7 * smoothstep(0.4, 0.8, toEye.y));  // from above, bands are scratches
        // Near the eye the bands fray and the stone is rough.
        float close = 1.0 - smoothstep(0.04, 0.12, pixel);
        level += close * (0.5 * (grass.a - 0.5) + 0.10 * stone);
        grain += close * 0.6 * stone;
        ground = mix(ground, mix(#9C8E92, #D9C6B4, smoothstep(0.38, 0.62, level)) * (1.0 + 0.4 * grain), isRock);
        mown = max(mown, isRock);
    }
    return ground;
}

vec3 dew() {
    float slant = 1.0 - max(dot(normal, toEye), 0.0);
    float much = mix(0.10, 0.32, mown) * (1.0 - isRock) * (1.0 - 0.667 * (1.0 - open.r));
    return #E9F1EA * (slant * slant * slant * much);
}

// --- what no dew lies on comes after the light: `lit` has it already

vec3 withPath(vec3 lit, vec3 lightHere) {
    if (path < 3.0 + soft) {
        vec3 shell = mix(#CDB5A4, #E0CBB8, smoothstep(0.3, 0.7, 0.5 + 0.5 * stone));
        shell *= 1.0 - 0.28 * smoothstep(-1.0, 0.0, path);
        lit = mix(lit, shell * lightHere, cover(0.45 * blur + soft, path + frayed));
    }
    return lit;
}

vec3 sand() {
    float rake = fwidth(bunker);
    // Raked by hand: never quite round, here deeper and there worn, calmest in the middle.
    float depth = mix(0.45, 1.0, smoothstep(0.38, 0.62, grass.g)) * mix(0.5, 1.0, smoothstep(-13.0, -7.0, bunker));
    float rings = 0.5 + 0.5 * depth * sin(bunker * 6.2832 + wobble + 5.0 * (grass.a - 0.5)) * (1.0 - smoothstep(0.1, 0.3, rake));
    float grains = 0.15 * fine;
#ifdef NEAR
    // Each grain has a side towards the sun.
    vec2 spot = place.xz * mat2(0.8, 0.6, -0.6, 0.8) * 0.83, other = place.xz * 1.37;
    float lee = texture(noise, spot).r - texture(noise, spot + sun.xz * 0.012).r;
    lee += texture(noise, other).g - texture(noise, other + sun.xz * 0.012).g;
    grains = mix(grains, 2.0 * lee, near);
#endif
    vec3 raked = mix(#EBD6AE, #F7E8C8, 0.25 + 0.5 * rings + 0.3 * (patchy.g - 0.5) + grains);
    return mix(raked, #FFF3DA, smoothstep(-1.8, -0.3, bunker) * 0.8);
}

vec3 withBunker(vec3 lit, vec3 lightHere) {
    if (bunker < 3.0 + soft) {
        // Cut turf around the sand is what shows a bunker from afar: never thinner than a pixel.
        float lip = max(1.1, 1.3 * soft);
        vec3 turned = #4E7F40 * (1.0 + 0.2 * fine + 1.6 * frayed) * lightHere;
        lit = mix(lit, turned, cover(0.5 + soft * 0.7, bunker - lip + wobble * 0.8 + 2.0 * frayed));
        float key = clamp(dot(normal, sun.xyz) / sun.y, 0.0, 1.4) * open.r;
        vec3 sandLight = mix(vec3(0.72, 0.66, 0.64), vec3(1.04, 0.99, 0.90), min(key, 1.15));
        lit = mix(lit, sand() * sandLight, cover(0.25 * blur + soft, bunker + wobble * 0.6 + 0.6 * frayed));
    }
    return lit;
}

void main() {
#ifdef MIRROR
    if (place.y < water.x) discard;
#endif
    readPlace();
    readGrass();
    vec3 ground = strawAndWoods();
#ifndef OUTER
#ifdef USUAL_DAY
    vec2 across = way;
#else
    vec2 across = mat2(mower.x, mower.y, -mower.y, mower.x) * way;
#endif
    float mowing = 0.55 * stripes(across.y, 15.0) + 0.45 * stripes(across.x, 30.0);
    ground = withRough(ground, mowing);
#ifdef MOWN
    ground = withFairway(ground, mowing);
    // Tee and green, which never touch, share theirs.
    float narrow = stripes(green < tee ? (way.y * 0.9397 + way.x * 0.3420) / 3.0 : way.y / 4.0, 1.0);
    ground = withTee(ground, narrow);
    ground = withGreen(ground, narrow);
#endif
    ground = withShore(ground);
#endif
#if defined(OUTER) || defined(LAID)
    ground = withRock(ground);
#endif

    vec3 lightHere = light(normal, open.r, open.g, 1.0 + 0.25 * isGreen);
    lightHere += sunlight * (0.24 * isRock);  // what the water throws back
    vec3 lit = ground * lightHere + dew();
#ifdef LAID
    lit = withPath(lit, lightHere);
    lit = withBunker(lit, lightHere);
#endif
    color = vec4(shown(hazed(lit, place)), 1.0);
})";

}
