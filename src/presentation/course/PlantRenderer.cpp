/*
 * Draws the plants of a hole by instances, with one mesh for each kind and level of detail. The
 * constructor keeps one instance for each plant, and upload makes programs, meshes and two
 * batches. For each view, draw lets choose sort the plants in sight into lists and puts these one
 * after another into the instance buffer of one batch. Mirror and plain view have a buffer each,
 * so neither overwrites the other's plants. drawShade writes into the buffer of `seen` as well, so
 * it must not come between draw and the drawing of its list.
 */
#include "presentation/course/PlantRenderer.h"

#include "engine/math/Functions.h"
#include "engine/picture/SceneShader.h"
#include "presentation/course/GroundLookups.h"
#include "presentation/course/HoleShade.h"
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

using TreeKind = HoleScene::Plant::Kind;

// `isUnderEye`: it is seen from high above, where the edge of a card would show.
TreeDetail detailAt(TreeKind kind, float far, bool isUnderEye) {
    using enum TreeDetail;
    // A grove has only these two levels.
    if (kind == TreeKind::Grove) return far < middleGroveUntil ? Middle : Card;
    const bool isBush = kind == TreeKind::Bush;
    if (far < (isBush ? closeBushUntil : closeUntil)) return Close;
    if (far < (isBush ? nearBushUntil : nearUntil)) return Near;
    // A bush seen from high above stays at Middle however far it is; otherwise it turns to a card
    // at 825 feet.
    return far < (isBush ? middleBushUntil : middleUntil) || (isBush && isUnderEye) ? Middle : Card;
}

}

// `looks` runs beside `plants`, index by index, and choose and drawShade rely on it. Groves are
// enlarged in the renderer's own plants first, so that the tests of size and the drawn instance
// agree.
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
    // The shade needs no keywords: only depth is drawn.
    depth = device.program("plant shade", sceneShader(plantVertex), sceneShader(sunDepthFragment));
    std::array<Buffers, kinds * details> meshes;
    for (std::size_t kind = 0; kind < kinds; ++kind)
        for (std::size_t detail = 0; detail < details; ++detail) {
            TreeMesh mesh = treeMesh(TreeKind(kind), TreeDetail(detail));
            meshes[slot(kind, TreeDetail(detail))] = {device.buffer(GpuBuffer::Use::Vertices, mesh.points),
                                                      device.buffer(GpuBuffer::Use::Indices, mesh.corners)};
        }
    values.set("blades", grassTiles(scenery).blades);
    seen = makeBatch(device, meshes);
    // Both batches use the same mesh buffers; only the instances are their own.
    mirrored = makeBatch(device, meshes);
}

PlantRenderer::Batch PlantRenderer::makeBatch(GraphicsDevice& device,
                                              const std::array<Buffers, kinds * details>& meshes) const {
    Batch batch;
    batch.instances = device.buffer(GpuBuffer::Use::Vertices);
    for (std::size_t i = 0; i < meshes.size(); ++i) {
        const auto& [points, corners] = meshes[i];
        // Places, numbers of floats and offsets in bytes must match TreeVertex, Instance and the
        // shader's inputs. The second group moves on once for each plant, not for each point.
        batch.models[i] = {
            device.geometry({{points, sizeof(TreeVertex), {{0, 3, 0}, {1, 3, 12}, {2, 2, 24}, {3, 4, 32}}},
                             {batch.instances, sizeof(Instance), {{4, 4, 0}, {5, 4, 16}, {6, 1, 32}}, true}},
                            corners),
            int(corners->size() / 2)};
    }
    return batch;
}

void PlantRenderer::choose(const View& view, const std::optional<Vec3>& ball) {
    const bool isMirror = view.purpose == View::Purpose::Mirror, isCoarse = isMirror || isSparse;
    // A wide view may be coarser, a long lens needs more.
    float nearer = view.pixelAngle / usualPixelAngle;
    // `nearer` multiplies the distance, so a greater value means coarser. With 2, a tree 250 feet
    // away counts as 500 and is drawn at Middle, not Near. A mirror draws cards anyway; there the
    // half only lets bushes last twice as far.
    if (isMirror)
        nearer *= 0.5f;
    else if (isSparse)
        nearer *= 2;
    for (auto& some : chosen) some.clear();
    for (auto& some : vanishing) some.clear();
    for (auto& some : fringed) some.clear();
    for (std::size_t i = 0; i < plants.size(); ++i) {
        const auto& plant = plants[i];
        const auto kind = std::size_t(plant.kind);
        const float height = treeHeight(plant.kind) * plant.scale, radius = treeRadius(plant.kind) * plant.scale;
        // Tested as a ball around the plant's mid height.
        if (!view.sees(plant.foot + Vec3(0, height * 0.5f, 0), std::max(height * 0.5f, radius))) continue;
        // What would fill the picture because the eye stands in it is left out, and fades before that.
        const float aside = glm::length(Vec2(plant.foot.x - view.eye.x, plant.foot.z - view.eye.z)) - radius,
                    above = view.eye.y - plant.foot.y - height;
        // The share that is left, by distance from the crown's edge or by height over its top,
        // whichever is more. At eye level, 20 feet from the edge gives (20 - 14) / 15 = 0.4; at 14
        // feet the plant is gone and from 29 feet it is whole.
        float left = std::max(aside - leastRoom, above - 10) / fadeRoom;
        if (left <= 0) continue;
        if (ball) left = std::min(left, leftBefore(*ball, view.eye, plant.foot, height, radius));
        // A mirror doesn't fade: there the plant goes on as a whole card.
        if (left < 1 && !isMirror) {
            vanishing[kind].push_back(looks[i]);
            // w already holds 0 or 1 for gold. As `left` is below 1 here, it can ride along as the
            // fraction: 1.4 is a golden plant of which 0.4 is left.
            vanishing[kind].back().look.w += left;
            continue;
        }
        // Cards are at their worst from above: there they begin later.
        const Vec3 way = plant.foot - view.eye;
        // From 400 feet above, a tree 1600 feet away counts as 1600 - 160 = 1440 and is still
        // drawn at Middle.
        const float length = glm::length(way), far = (length - 0.4f * std::max(-way.y, 0.0f)) * nearer;
        // Ripples hide that two far groves of three are missing in the water.
        if (isCoarse && i % 3 && plant.kind == TreeKind::Grove) continue;
        // From high above, one would see the shade of a bush that is left out.
        const bool isUnderEye = way.y < -0.3f * length;
        // Under the eye means that the line of sight falls by more than 0.3 of its length, about
        // 17 degrees.
        if (plant.kind == TreeKind::Bush && far > bushUntil && !isUnderEye) continue;
        const TreeDetail detail = isMirror ? TreeDetail::Card : detailAt(plant.kind, far, isUnderEye);
        // For trees this is from 190 to 280 feet. They keep the Near mesh but are drawn with the
        // program for leaves, so they need a list of their own.
        const bool hasFringe = detail == TreeDetail::Near && far < leavesUntil;
        (hasFringe ? fringed[kind] : chosen[slot(kind, detail)]).push_back(looks[i]);
    }
}

// The items hold bare pointers to geometry, programs and `values`, so this renderer must outlive
// the drawing of the list.
void PlantRenderer::draw(const View& view, const std::optional<Vec3>& ball, DrawList& list) {
    choose(view, ball);
    Batch& batch = view.purpose == View::Purpose::Mirror ? mirrored : seen;
    all.clear();
    auto add = [&](const std::vector<Instance>& some, std::size_t model, ShaderProgram& program) {
        if (some.empty()) return;
        DrawItem item;
        item.geometry = batch.models[model].geometry.get();
        item.program = &program;
        item.values[0] = &values;
        // A card is flat and is seen from both sides.
        if (&program == card.get()) item.state.cull = Cull::None;
        item.count = batch.models[model].corners;
        item.instances = int(some.size());
        // Where these plants begin in the shared buffer; it must be read before they are appended.
        item.firstInstance = int(all.size());
        // An item holds plants at many distances, so its level of detail stands in for one: the
        // finest counts as nearest.
        item.distance = float(model % details);
        all.insert(all.end(), some.begin(), some.end());
        if (&program == fading.get())
            drawFaint(item, list);
        else
            list.add(item);
    };
    // In the order of TreeDetail; `i % details` gives the level because a slot counts the details
    // of one kind before the next kind.
    ShaderProgram* const byDetail[details] = {leafy.get(), solid.get(), solid.get(), card.get()};
    for (std::size_t i = 0; i < chosen.size(); ++i) add(chosen[i], i, *byDetail[i % details]);
    for (std::size_t kind = 0; kind < kinds; ++kind) {
        add(fringed[kind], slot(kind, TreeDetail::Near), *leafy);
        // Fading plants use the Close mesh whatever their distance.
        add(vanishing[kind], slot(kind, TreeDetail::Close), *fading);
    }
    // Written once, when all ranges are known.
    batch.instances->write(all);
}

// Goes through all plants instead of the lists of choose, so one that is faded or out of the eye's
// sight still casts its shade.
void PlantRenderer::drawShade(GraphicsDevice& device, const View& sun) {
    std::array<std::vector<Instance>, kinds> standing;
    for (std::size_t i = 0; i < plants.size(); ++i)
        if (plants[i].kind != TreeKind::Grove && sun.sees(plants[i].foot, 60))
            standing[std::size_t(plants[i].kind)].push_back(looks[i]);
    for (std::size_t kind = 0; kind < kinds; ++kind) {
        if (standing[kind].empty()) continue;
        // Each kind overwrites the one before from the start of the buffer. That works because its
        // draw follows at once, before the next write.
        seen.instances->write(standing[kind]);
        const Model& model = seen.models[slot(kind, TreeDetail::Middle)];
        device.draw(*model.geometry, *depth, sunDepthState, 0, model.corners, int(standing[kind].size()));
    }
}

}
