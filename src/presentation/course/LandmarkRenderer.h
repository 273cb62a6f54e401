#pragma once
#include "engine/picture/Scenery.h"
#include "presentation/course/HoleScene.h"
#include "presentation/course/LandmarkMeshes.h"

namespace Game {

// The landmarks of a hole and the stones of its tees, in one draw while none of them is in the way. Made on any thread.
class LandmarkRenderer {
public:
    LandmarkRenderer(const HoleScene& scene, const GroundHeights& heights);
    void upload(engine::Scenery& scenery);
    // Whatever the eye comes near to, or stands before the ball, is drawn thinly.
    void draw(const engine::View& view, const std::optional<Vec3>& ball, engine::DrawList& list);
    void drawShade(engine::GraphicsDevice& device);  // for the sun's eye, into a depth picture

private:
    struct Vertex {
        Vec3 place, normal;
        Vec4 color;  // w: 1 for rock
    };
    std::vector<Vertex> vertices;
    // Kept until both are uploaded.
    std::vector<std::uint32_t> indices;
    struct Part {  // a building, or one rock of several
        int first = 0, count = 0;
        Vec3 low{1e9f}, high{-1e9f};
        engine::Properties values;  // of the last drawing: "left"
    };
    void add(const LandmarkMesh& mesh, const Vec3& place, float turn, float scale);
    void addTeeStones(const HoleScene& scene, const GroundHeights& heights);
    float leftOf(const Part& part, const engine::View& view, const std::optional<Vec3>& ball) const;
    std::vector<Part> parts;
    Vec3 low{1e9f}, high{-1e9f};
    int count = 0;
    engine::GeometryPointer geometry;
    engine::ProgramPointer program, fading, depth;
};

}
