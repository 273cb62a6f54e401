#include "presentation/course/PlantRenderer.h"

#include "engine/math/Functions.h"
#include "engine/picture/SceneShader.h"
#include "presentation/course/GrassTiles.h"
#include "presentation/course/GroveShade.h"
#include "presentation/course/InTheWay.h"

namespace Game {

namespace {

// Feet from the eye, in a view 40 degrees high: where each level of detail ends.
constexpr float closeUntil = 190, nearUntil = 420, middleUntil = 1500;
constexpr float closeBushUntil = 90, nearBushUntil = 230, middleBushUntil = 825;  // later they are gone
constexpr float middleGroveUntil = 700;
constexpr float leavesUntil = 280;  // single ones at the edge of a crown; see `frayed`
constexpr float bushUntil = 1400;
constexpr float leastRoom = 14, fadeRoom = 15;  // feet around a plant: an eye that comes nearer sees through it
constexpr float cardAngle = 0.000569f;          // feet a pixel covers at one foot in that view, 1280 pixels high

constexpr std::string_view plantVertex = R"(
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
    float behind = point.y < -1.0 ? smoothstep(2.0, 4.0, -point.z * (toEye.xz * turn).y) * smoothstep(0.2, 0.1, above) : 0.0;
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
    float frayed = part.w * smoothstep(0.16, 0.11, far * eye.w);  // from afar no leaf is seen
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

constexpr std::string_view plantFragment = R"(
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

constexpr std::string_view shadeFragment = "out vec4 color; void main() { color = vec4(1.0); }";

using TreeKind = HoleScene::Plant::Kind;

// `isUnderEye`: it is seen from high above, where the edge of a card would show.
TreeDetail detailAt(TreeKind kind, float far, bool isUnderEye) {
    using enum TreeDetail;
    if (kind == TreeKind::Grove) return far < middleGroveUntil ? Middle : Card;
    const bool isBush = kind == TreeKind::Bush;
    if (far < (isBush ? closeBushUntil : closeUntil)) return Close;
    if (far < (isBush ? nearBushUntil : nearUntil)) return Near;
    return far < (isBush ? middleBushUntil : middleUntil) || (isBush && isUnderEye) ? Middle : Card;
}

}

PlantRenderer::PlantRenderer(const HoleScene& scene) : plants(scene.plants), isUsualDay(scene.day.isUsual()) {
    for (auto& plant : plants) {
        if (plant.kind == TreeKind::Grove) plant.scale *= groveGrowth;
        float turn = plant.turn * degrees;
        looks.push_back({Vec4(plant.foot, plant.scale), Vec4(sine(turn), cosine(turn), plant.tint, plant.isGolden),
                         plant.light * scene.day.plants});
    }
}

void PlantRenderer::upload(Scenery& scenery) {
    GraphicsDevice& device = scenery.device();
    auto withKeywords = [&](std::vector<std::string> keywords) {
        if (isUsualDay) keywords.emplace_back("USUAL_DAY");
        return device.program("plant", sceneShader(plantVertex), sceneShader(plantFragment), std::move(keywords));
    };
    solid = withKeywords({});
    leafy = withKeywords({"LEAVES"});
    card = withKeywords({"CARD"});
    fading = withKeywords({"FADING", "LEAVES"});
    depth = device.program("plant shade", sceneShader(plantVertex), sceneShader(shadeFragment));
    std::array<Buffers, kinds * details> meshes;
    for (std::size_t kind = 0; kind < kinds; ++kind)
        for (std::size_t detail = 0; detail < details; ++detail) {
            TreeMesh mesh = treeMesh(TreeKind(kind), TreeDetail(detail));
            meshes[slot(kind, TreeDetail(detail))] = {device.buffer(GpuBuffer::Use::Vertices, mesh.points),
                                                      device.buffer(GpuBuffer::Use::Indices, mesh.corners)};
        }
    values.set("blades", grassTiles(scenery).blades);
    seen = makeBatch(device, meshes);
    mirrored = makeBatch(device, meshes);
}

PlantRenderer::Batch PlantRenderer::makeBatch(GraphicsDevice& device,
                                              const std::array<Buffers, kinds * details>& meshes) const {
    Batch batch;
    batch.instances = device.buffer(GpuBuffer::Use::Vertices);
    for (std::size_t i = 0; i < meshes.size(); ++i) {
        const auto& [points, corners] = meshes[i];
        batch.models[i] = {
            device.geometry({{points, sizeof(TreeVertex), {{0, 3, 0}, {1, 3, 12}, {2, 2, 24}, {3, 4, 32}}},
                             {batch.instances, sizeof(Instance), {{4, 4, 0}, {5, 4, 16}, {6, 1, 32}}, true}},
                            corners),
            int(corners->size() / 2)};
    }
    return batch;
}

void PlantRenderer::draw(const View& view, const std::optional<Vec3>& ball, DrawList& list) {
    const bool isMirror = view.purpose == View::Purpose::Mirror;
    // A wide view may be coarser, a long lens needs more.
    const float nearer = view.pixelAngle / cardAngle * (isMirror ? 0.5f : isSparse ? 2 : 1);
    for (auto& some : chosen) some.clear();
    for (auto& some : vanishing) some.clear();
    for (auto& some : fringed) some.clear();
    for (std::size_t i = 0; i < plants.size(); ++i) {
        const auto& plant = plants[i];
        const auto kind = std::size_t(plant.kind);
        const float height = treeHeight(plant.kind) * plant.scale, radius = treeRadius(plant.kind) * plant.scale;
        if (!view.sees(plant.foot + Vec3(0, height * 0.5f, 0), std::max(height * 0.5f, radius))) continue;
        // What would fill the picture because the eye stands in it is left out, and fades before that.
        const float aside = glm::length(Vec2(plant.foot.x - view.eye.x, plant.foot.z - view.eye.z)) - radius,
                    above = view.eye.y - plant.foot.y - height;
        float left = std::max(aside - leastRoom, above - 10) / fadeRoom;
        if (left <= 0) continue;
        if (ball) left = std::min(left, leftBefore(*ball, view.eye, plant.foot, height, radius));
        if (left < 1 && !isMirror) {
            vanishing[kind].push_back(looks[i]);
            vanishing[kind].back().look.w += left;
            continue;
        }
        // Cards are at their worst from above: there they begin later.
        const Vec3 way = plant.foot - view.eye;
        const float length = glm::length(way), far = (length - 0.4f * std::max(-way.y, 0.0f)) * nearer;
        // Ripples hide that two far groves of three are missing in the water.
        if ((isMirror || isSparse) && i % 3 && plant.kind == TreeKind::Grove) continue;
        // From high above, one would see the shade of a bush that is left out.
        const bool isUnderEye = way.y < -0.3f * length;
        if (plant.kind == TreeKind::Bush && far > bushUntil && !isUnderEye) continue;
        const TreeDetail detail = isMirror ? TreeDetail::Card : detailAt(plant.kind, far, isUnderEye);
        (detail == TreeDetail::Near && far < leavesUntil ? fringed[kind] : chosen[slot(kind, detail)])
            .push_back(looks[i]);
    }
    Batch& batch = isMirror ? mirrored : seen;
    all.clear();
    auto add = [&](const std::vector<Instance>& some, std::size_t model, ShaderProgram& program) {
        if (some.empty()) return;
        DrawItem item;
        item.geometry = batch.models[model].geometry.get();
        item.program = &program;
        item.values[0] = &values;
        if (&program == card.get()) item.state.cull = Cull::None;
        item.count = batch.models[model].corners;
        item.instances = int(some.size());
        item.firstInstance = int(all.size());
        item.distance = float(model % details);
        all.insert(all.end(), some.begin(), some.end());
        if (&program == fading.get())
            drawFaint(item, list);
        else
            list.add(item);
    };
    for (std::size_t i = 0; i < chosen.size(); ++i) {
        const auto detail = TreeDetail(i % details);
        add(chosen[i], i, detail == TreeDetail::Card ? *card : detail == TreeDetail::Close ? *leafy : *solid);
    }
    for (std::size_t kind = 0; kind < kinds; ++kind) {
        add(fringed[kind], slot(kind, TreeDetail::Near), *leafy);
        add(vanishing[kind], slot(kind, TreeDetail::Close), *fading);
    }
    batch.instances->write(all);
}

void PlantRenderer::drawShade(GraphicsDevice& device, const View& sun) {
    std::array<std::vector<Instance>, kinds> standing;
    for (std::size_t i = 0; i < plants.size(); ++i)
        if (plants[i].kind != TreeKind::Grove && sun.sees(plants[i].foot, 60))
            standing[std::size_t(plants[i].kind)].push_back(looks[i]);
    for (std::size_t kind = 0; kind < kinds; ++kind) {
        if (standing[kind].empty()) continue;
        seen.instances->write(standing[kind]);
        const Model& model = seen.models[slot(kind, TreeDetail::Middle)];
        device.draw(*model.geometry, *depth, {.testsDepth = true, .writesDepth = true, .writesColor = false}, 0,
                    model.corners, int(standing[kind].size()));
    }
}

}
