#pragma once
#include <array>

#include "engine/picture/Scenery.h"
#include "presentation/course/TreeMeshes.h"

namespace Game {

// All trees and bushes of a hole: one draw for each kind and level of detail.
class PlantRenderer {
public:
    PlantRenderer(engine::Scenery& scenery, const HoleScene& scene);

    void draw(const engine::View& view, engine::DrawList& list);
    // For shades that stand still: each plant in the middle level, into a depth picture.
    void drawShade(engine::GraphicsDevice& device, const engine::View& sun);

private:
    static constexpr std::size_t kinds = 5, details = 3;
    struct Instance { Vec4 foot; Vec4 look; };  // foot and scale; sine and cosine of the turn, tint, 1 for the golden tree
    struct Model { engine::GeometryPointer geometry; int corners = 0; };
    struct Batch { engine::BufferPointer instances; std::array<Model, kinds * details> models; };

    Batch makeBatch(engine::GraphicsDevice& device) const;
    std::vector<HoleScene::Plant> plants;
    std::vector<Instance> looks;
    std::array<std::vector<Instance>, kinds * details> chosen;
    Batch seen, mirrored;  // a buffer each, as both are drawn in one frame
    std::array<std::array<std::pair<engine::BufferPointer, engine::BufferPointer>, details>, kinds> meshes;
    engine::ProgramPointer solid, card, depth;
};

}
