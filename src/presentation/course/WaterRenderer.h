#pragma once
#include "engine/picture/Scenery.h"
#include "presentation/course/HoleScene.h"

namespace Game {

// Still water with what stands around it upside down in it, and mist over it. The mirror is half as wide as the picture
// and drawn only while water is in sight and the eye moves, or has just come to rest. Made on any thread.
class WaterRenderer {
public:
    // `ground` are the ground's values: its outlines tell how far the shore is.
    WaterRenderer(const HoleScene& scene, const engine::Properties& ground);
    void upload(engine::Scenery& scenery);

    void prepare(engine::Scenery& scenery, const engine::View& view);
    void draw(const engine::View& view, engine::DrawList& list);

    bool isMirrorRenewed = true;  // false keeps the last mirror picture
    bool hasMirror = true;

private:
    struct Patch {
        Vec3 low, high;
    };
    struct MistCorner {
        Vec4 card;
        Vec3 corner;
    };
    void findWater(const HoleScene& scene);
    void placeMist(const HoleScene& scene);
    bool isSeen(const engine::View& view) const;
    bool isViewMoving(const engine::View& view, double seconds);

    float height;
    const engine::Properties& ground;
    engine::Properties values;
    std::vector<Patch> patches;
    std::vector<Vec2> surfaceCorners;
    std::vector<MistCorner> mistCorners;
    engine::GeometryPointer surface, mist;
    engine::ProgramPointer program, mistProgram;
    engine::RenderTargetPointer mirror;
    Vec3 lastEye{0}, lastAhead{0}, lastUp{0};
    double movedAt = 0;
};

}
