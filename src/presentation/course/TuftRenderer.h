#pragma once
#include "engine/picture/Scenery.h"
#include "engine/world/Component.h"
#include "engine/world/World.h"
#include "presentation/course/HoleScene.h"

namespace Game {

// A round place where no tufts of straw grow, so that something there can be read. It goes with its node.
class Clearing : public engine::Component {
public:
    float radius = 10;  // feet, before the node's scale

    struct Circle {
        engine::Vec3 middle;
        float radius;
    };
    static std::vector<Circle> all(engine::World& world);

    void created() override;
    void destroyed() override;
    static void describe(engine::Fields<Clearing>& f) { f("radius", &Clearing::radius); }
};

// Tufts of long grass in the deep rough around the eye. Further away there are fewer and larger ones.
// Made on any thread. `ground` are the ground's values.
class TuftRenderer {
public:
    TuftRenderer(const HoleScene& scene, const GroundHeights& heights, const engine::Properties& ground);
    void upload(engine::Scenery& scenery);
    // None stands around the eye, or between it and the ball.
    void draw(const engine::View& view, const std::optional<Vec3>& ball, const std::vector<Clearing::Circle>& clearings,
              engine::DrawList& list);
    bool isSparse = false;  // half of them, for weak devices

private:
    struct Tuft {
        Vec3 foot;
        float random;
    };
    // Its tufts stand in the order of `random`.
    struct Cell {
        Vec3 low, high;
        std::uint32_t first, count;
    };
    void addCell(const GroundPicture& layers, const GroundHeights& heights, int column, int row);
    float shareAt(float away) const;
    void add(const Tuft& tuft, float away, const Vec3& eye, const std::optional<Vec3>& ball);
    void addAround(const Tuft& tuft, float size, const Vec3& eye, const Vec3& ball);

    std::vector<Tuft> tufts;
    std::vector<Cell> cells;
    std::vector<Vec4> chosen;  // foot and size
    const engine::Properties& ground;
    engine::BufferPointer instances;
    engine::GeometryPointer geometry;
    engine::ProgramPointer program;
};

}
