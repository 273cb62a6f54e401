/*
 * Lays a sky over the whole picture and three rings of hills over that, both at the greatest
 * depth, so everything in the world stands before them. `draw` builds the hills at its first call,
 * picks the programs for a usual or another day, and adds two items to the list. These only point
 * to geometry, programs and `values`, so the Sky has to live, with its values unchanged, until the
 * list is drawn.
 */
#include "engine/picture/Scenery.h"

#include "engine/math/Functions.h"
#include "engine/picture/Material.h"
#include "engine/picture/SceneShader.h"

namespace engine {

namespace {

// The corners (-1, -1), (3, -1) and (-1, 3) make one triangle that covers the square from -1 to 1,
// without a diagonal in the middle. With z equal to w its depth is 1, the farthest there is.
constexpr std::string_view skyVertex = R"(
uniform vec2 halfSize;  // of the picture at a distance of one foot
out vec3 way;
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    way = eyeAhead.xyz + eyeRight.xyz * corner.x * halfSize.x + eyeUp.xyz * corner.y * halfSize.y;
    gl_Position = vec4(corner, 1.0, 1.0);
})";

// Colours such as #DCEDEE are not GLSL: the text has to pass through `sceneShader` first. The
// finer looks at the noise, 2.5 and 5 times as dense, make 5 and 10 whole tiles on the way around;
// a factor that leaves part of a tile would show a seam opposite the sun. The three weights add up
// to 1, and `clouds` moves the threshold from 0.62 at 0 to 0.50 at 1.
constexpr std::string_view skyFragment = R"(
in vec3 way;
out vec4 color;
uniform vec3 weather;  // clouds, height of the ridges, which part of the sky
#ifdef USUAL_DAY
const vec4 lowSky = vec4(#DCEDEE, 1.0), middleSky = vec4(#A3D5E8, 1.0), highSky = vec4(#5FA8D6, 1.0), cloud = vec4(#FFF4E0, 1.0);
#else
uniform vec4 lowSky, middleSky, highSky, cloud;
#endif

void main() {
    vec3 to = normalize(way);
    float h = max(to.y, 0.0);
    float towards = 0.5 + 0.5 * dot(to.xz, sun.xz) * inversesqrt(max(dot(to.xz, to.xz) * dot(sun.xz, sun.xz), 1e-8));
    towards *= towards * daylight.w;
    vec3 sky = mix(distant.rgb, glowing.rgb, towards);
    sky = mix(sky, mix(lowSky.rgb, #FBEFD8, towards), smoothstep(0.0, 0.09, h));
    sky = mix(sky, middleSky.rgb, smoothstep(0.05, 0.25, h));
    sky = mix(sky, highSky.rgb, smoothstep(0.18, 0.72, h));
    float glow = max(dot(to, sun.xyz), 0.0);
    sky += #FFCB85 * (0.22 * pow(glow, 6.0) + 0.5 * pow(glow, 60.0)) * daylight.w;

    if (h > 0.02 && h < 0.75) {
        // A turn of two whole tiles, counted from the sun's side: no seam. Low clouds are drawn long and flat.
        float turn = atan(to.x * sun.z - to.z * sun.x, dot(to.xz, sun.xz));
        vec2 at = vec2(turn * 0.31831 + weather.z + sun.w * 0.0004, pow(h, 0.8) * 1.9 + weather.z * 3.0);
        float body = textureLod(noise, at, 1.0).r;
        float thick = 0.56 * body + 0.28 * textureLod(noise, at * 2.5, 1.0).g + 0.16 * textureLod(noise, at * 5.0, 0.0).b;
        float least = 0.62 - 0.12 * weather.x;
        float much = smoothstep(least, least + 0.09, thick) * smoothstep(0.02, 0.07, h) * (1.0 - smoothstep(0.5, 0.75, h));
        if (much > 0.0) {
            // A little towards the sun there is more cloud, or less: this side is in its shade, or lit.
            float beside = textureLod(noise, at + vec2(-clamp(3.0 * sin(turn), -1.0, 1.0) * 0.012, 0.045), 1.0).r;
            float lit = clamp(0.5 + (body - beside) * 3.2 + (thick - 0.6) * 0.8, 0.0, 1.0);
            sky = mix(sky, mix(#D3C6D4, cloud.rgb, lit), much * 0.95);
        }
    }
    sky = mix(mix(#B9C3CA, #DCE2E4, bright(sky)), sky, daylight.w);  // a closed cover
#ifndef USUAL_DAY
    sky = mix(sky, distant.rgb, distant.a * (1.0 - smoothstep(0.05, 0.6, h)));  // fog lies on the ground
#endif
    color = vec4(shown(sky), 1.0);
})";

// A `turn` of 0.25 moves the nearest ring by a quarter, the next by a half, the farthest by three
// quarters. Each strip reaches from 60 feet below zero to 60 above the ridge. Trees in the
// fragment shader grow to 48 feet at most, so taller ones would need a larger `tallest`, or they
// would be cut off flat.
constexpr std::string_view hillVertex = R"(
layout(location = 0) in vec4 place;  // y: of the ridge; w: which ring
layout(location = 1) in vec2 part;   // 1 above the trees, 0 at the foot; feet along the ring
out vec3 way;
out vec4 hill;       // which ring; height, 0 to 1; feet above the ridge, and along it
uniform vec3 weather;
const float tallest = 60.0;  // feet that trees may stand out over the ridge
void main() {
    // The ring turns with the sun and the sky, so that each hole has ridges of its own.
    float turn = weather.z * 6.2832 * (1.0 + place.w);
    vec2 ahead = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * normalize(sun.xz);
    float ridge = place.y * weather.y, high = mix(-60.0, ridge + tallest, part.x);
    vec3 at = vec3(place.x * ahead.y + place.z * ahead.x, high, place.z * ahead.y - place.x * ahead.x);
    way = at - eye.xyz * vec3(1.0, 0.15, 1.0);
    hill = vec4(place.w, part.x, high - ridge, part.y);
    gl_Position = toClip * vec4(at, 1.0);
    gl_Position.z = gl_Position.w;
})";

// The radius 3200 + 700 * hill.x repeats `distances` from the nearest ring outwards, so both must
// change together. The factors 4, 61 and 9 on `turn` are whole numbers for the sake of the seam.
// `share` fades the outline over about 1.4 points of the screen, and is 0.5 exactly on the line.
constexpr std::string_view hillFragment = R"(
in vec3 way;
in vec4 hill;
out vec4 color;

// How high a row of round crowns stands at a place along it, each as tall and wide as chance has it.
float crowns(float at, float wide) {
    float tree = at / wide, number = floor(tree), from = (tree - number) * 2.0 - 1.0;
    float tall = 0.3 + 0.7 * fract(sin(number * 12.99) * 437.5);
    return tall * sqrt(max(1.0 - from * from, 0.0));
}

void main() {
    float above = hill.z, along = hill.w, far = length(way);
    // Woods and meadows in turn, and crowns that stand out over the ridge where there is wood.
    float turn = along / (6.2832 * (3200.0 + 700.0 * hill.x));  // whole tiles on the way around: no seam
    float wood = smoothstep(0.42, 0.56, textureLod(noise, vec2(turn * 4.0, hill.x * 0.37), 0.0).r);
    float old = textureLod(noise, vec2(turn * 61.0, hill.x * 0.53), 0.0).b;  // some stands are taller than others
    float line = wood * (4.0 + 44.0 * old * max(crowns(along, 27.0), max(crowns(along + 9.0, 19.0), crowns(along, 13.0))));
    float share = clamp((line - above) / (far * eye.w * 1.4) + 0.5, 0.0, 1.0);
    if (share <= 0.0) discard;

    vec3 tone = mix(#4E9C96, #86A6DC, hill.x * 0.5);
    // Spurs and hollows in the low sun, long and soft.
    float relief = textureLod(noise, vec2(turn * 9.0 + above / 1500.0, above / 900.0 + hill.x * 0.31), 0.0).g - 0.5;
    tone *= 1.0 + 0.5 * relief - 0.12 * wood * smoothstep(-90.0, 0.0, above);
    // Further hills take more of the morning's colour, and every foot sinks into it.
    float pale = 0.93 - (0.73 - 0.17 * hill.x) * smoothstep(0.0, 1.0, hill.y);
#ifndef USUAL_DAY
    pale = mix(pale, 1.0, distant.a * clamp((far - air.x) * air.y, 0.0, 1.0));
#endif
    color = vec4(shown(mix(tone, horizon(way.xz), pale)), share);
})";

// `Sky::build` names the offsets 0 and 16 of these two by number.
struct HillPoint {
    Vec4 place;
    Vec2 part;
};

// Of the ridge, in feet; the last ring is the nearest.
constexpr float distances[] = {4600, 3900, 3200}, heights[] = {430, 300, 170};
constexpr int rings = int(std::size(distances));
// Eight strips to each summit, so every summit falls on a corner between strips and is not cut
// off.
constexpr int strips = 96, summits = 12;  // on the way around

float heightOfSummit(int ring, int summit) {
    // Summit 12 is summit 0 again, which closes the ring. The result lies between 0.2 and 1.5.
    const float number = float(summit % summits) * 2.7f + float(ring) * 1.9f;
    return 0.85f + 0.35f * sine(number * 1.3f) + 0.3f * sine(number * 3.1f + 1);
}

// Long straight slopes between a few summits and saddles, each ring with its own.
Vec4 ridgeAt(int ring, int strip) {
    // Strip 96 counts as strip 0, so the last one ends exactly where the first begins.
    const float around = float(strip % strips) / strips;
    // Strip 12 of 96 gives 1.5: half way from summit 1 to 2. The weight there is 0.5 * 0.8 = 0.4,
    // so slopes sag a little between their ends.
    const float at = around * summits, between = at - std::floor(at), turn = around * 2 * pi;
    float height =
        glm::mix(heightOfSummit(ring, int(at)), heightOfSummit(ring, int(at) + 1), between * (0.6f + 0.4f * between));
    // 17 whole waves fit around, so they meet as well. The lower limit of 0.15 keeps a ridge from
    // sinking into the ground.
    height += 0.05f * sine(turn * 17 + float(ring));
    return Vec4(sine(turn) * distances[ring], heights[ring] * std::max(height, 0.15f), cosine(turn) * distances[ring],
                rings - 1 - ring);
}

std::vector<HillPoint> hillPoints() {
    std::vector<HillPoint> points;
    // From the farthest ring to the nearest, because the hills are blended and not sorted later. 3
    // rings of 96 strips with 6 points each make 1728.
    for (int ring = 0; ring < rings; ++ring) {
        const float wide = 2 * pi * distances[ring] / strips;
        for (int strip = 0; strip < strips; ++strip) {
            const Vec4 a = ridgeAt(ring, strip), b = ridgeAt(ring, strip + 1);
            // Feet along the ring run on to its full length and do not return to 0 at the last
            // strip, or the whole noise pattern would be squeezed into that strip.
            const float from = wide * float(strip), to = from + wide;
            for (const HillPoint& point :
                 {HillPoint{a, {0, from}}, {a, {1, from}}, {b, {1, to}}, {a, {0, from}}, {b, {1, to}}, {b, {0, to}}})
                points.push_back(point);
        }
    }
    return points;
}

}

void Sky::build(Scenery& scenery) {
    GraphicsDevice& device = scenery.device();
    auto points = hillPoints();
    hillCorners = int(points.size());
    hills = device.geometry(
        {{device.buffer(GpuBuffer::Use::Vertices, points), sizeof(HillPoint), {{0, 4, 0}, {1, 2, 16}}}});
}

void Sky::draw(Scenery& scenery, const View& view, DrawList& list) {
    if (!hills) build(scenery);
    const auto says = [&](const char* name) { return scenery.shared.find(name) != nullptr; };
    const bool isUsualDay =
        scenery.hasUsualDay() && !says(AirNames::fogTint) && std::ranges::none_of(AirNames::sky, says);
    // Each pair is compiled when its kind of day first comes up, and both are kept, so a change
    // back costs nothing.
    auto& [skyProgram, hillProgram] = programs[isUsualDay];
    if (!skyProgram) {
        std::vector<std::string> day;
        if (isUsualDay) day.emplace_back("USUAL_DAY");
        skyProgram = scenery.device().program("sky", sceneShader(skyVertex), sceneShader(skyFragment), day);
        hillProgram = scenery.device().program("hills", sceneShader(hillVertex), sceneShader(hillFragment), day);
    }
    const Atmosphere::Sky& sky = scenery.atmosphere.sky;
    if (!isUsualDay) {
        // In the order of AirNames::sky. The last four are the constants that the sky's shader
        // uses under USUAL_DAY; if only one side changes, the colours jump when a place sets any
        // of its own.
        constexpr std::uint32_t usual[] = {0xE9E6DF, 0xDCEDEE, 0xA3D5E8, 0x5FA8D6, 0xFFF4E0};
        for (std::size_t i = 0; i < std::size(usual); ++i)
            values.set(AirNames::sky[i], scenery.shared.get(AirNames::sky[i], inLight(Color::rgb(usual[i]))));
    }
    values.set("weather", Vec3(sky.clouds, sky.ridges, sky.turn));
    // For a view of 90 degrees the projection has 1 here, and the picture reaches one foot to each
    // side at a distance of one foot.
    values.set("halfSize", Vec2(1 / view.projection[0][0], 1 / view.projection[1][1]));
    DrawItem item;
    item.queue = Queue::sky;
    item.geometry = &scenery.wholePicture();
    item.program = skyProgram.get();
    item.state = {.testsDepth = true};
    item.count = 3;
    item.values[0] = &values;
    list.add(item);

    // The same item goes on: depth test and values stay as set for the sky. The hills need the
    // later queue, since their soft outlines mix with the sky already drawn.
    item.queue = Queue::sky + 1;
    item.geometry = hills.get();
    item.program = hillProgram.get();
    item.state.blend = Blend::Normal;  // from the farthest ring on
    item.count = hillCorners;
    list.add(item);
}

}
