#pragma once
#include <array>
#include <optional>
#include <string_view>

#include "engine/picture/Scenery.h"
#include "presentation/course/TreeMeshes.h"

namespace Game {

// Feet that a pixel covers at one foot in the view for which distances are given: 40 degrees and 1280 pixels high.
constexpr float usualPixelAngle = 0.000569f;

// All trees and bushes of a hole: one draw for each kind and level of detail. Made on any thread.
class PlantRenderer {
public:
    explicit PlantRenderer(const HoleScene& scene);
    void upload(engine::Scenery& scenery);

    // Those that stand before the ball are drawn thinly.
    void draw(const engine::View& view, const std::optional<Vec3>& ball, engine::DrawList& list);
    // For shades that stand still: each plant in the middle level, into a depth picture.
    void drawShade(engine::GraphicsDevice& device, const engine::View& sun);

    // For weak devices: coarser from nearer on, and with a third of the far groves. Whatever can stop a ball stays.
    bool isSparse = false;

private:
    static constexpr std::size_t kinds = 5, details = std::size_t(TreeDetail::Card) + 1;
    static constexpr std::size_t slot(std::size_t kind, TreeDetail detail) {
        return kind * details + std::size_t(detail);
    }
    // Foot and scale; sine and cosine of the turn, tint, 1 for the golden tree and what is left of one that fades.
    struct Instance {
        Vec4 foot;
        Vec4 look;
        float light;
    };
    struct Model {
        engine::GeometryPointer geometry;
        int corners = 0;
    };
    struct Batch {
        engine::BufferPointer instances;
        std::array<Model, kinds * details> models;
    };

    using Buffers = std::pair<engine::BufferPointer, engine::BufferPointer>;  // points, corners
    Batch makeBatch(engine::GraphicsDevice& device, const std::array<Buffers, kinds * details>& meshes) const;
    void choose(const engine::View& view, const std::optional<Vec3>& ball);

    std::vector<HoleScene::Plant> plants;
    bool isUsualDay;
    std::vector<Instance> looks;
    // What the present view shows: by kind and detail, those of the near ones whose single leaves are seen, and those that
    // are in the way.
    std::array<std::vector<Instance>, kinds * details> chosen;
    std::array<std::vector<Instance>, kinds> fringed, vanishing;
    std::vector<Instance> all;  // of them, one after the other
    Batch seen, mirrored;       // a buffer each, as both are drawn in one frame
    engine::Properties values;  // "blades"
    engine::ProgramPointer solid, leafy, card, fading, depth;
};

// Trees and bushes, lit like painted shelves of leaves. CARD is for those far away, whose shelves turn to the eye, LEAVES
// for near ones, whose crowns end in single leaves, FADING for those that are in the way and partly drawn.
extern const std::string_view plantVertex, plantFragment;

}
