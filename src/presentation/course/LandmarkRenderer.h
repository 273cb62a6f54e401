#pragma once
#include "engine/picture/Scenery.h"
#include "presentation/course/HoleScene.h"

namespace Game {

// The landmarks of a hole, in one draw. Made on any thread.
class LandmarkRenderer {
public:
    explicit LandmarkRenderer(const HoleScene& scene);
    void upload(engine::Scenery& scenery);
    void draw(const engine::View& view, engine::DrawList& list);
    void drawShade(engine::GraphicsDevice& device);  // for the sun's eye, into a depth picture

private:
    struct Vertex {
        Vec3 place, normal;
        Vec4 color;  // w: 1 for rock
    };
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;  // both until they are uploaded
    Vec3 low{1e9f}, high{-1e9f};
    int count = 0;
    engine::GeometryPointer geometry;
    engine::ProgramPointer program, depth;
};

}
