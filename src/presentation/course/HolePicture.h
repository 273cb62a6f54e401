#pragma once
#include <memory>

#include "engine/async/Routine.h"
#include "engine/picture/Scenery.h"
#include "presentation/course/GroundMarks.h"
#include "presentation/course/HoleScene.h"

namespace Game {

class LandmarkRenderer;
class PlantRenderer;
class TuftRenderer;
class WaterRenderer;

// A hole as it is seen: ground, plants, water, and the shade that they throw. Making one takes 0.2 s on any thread. It
// is seen when `show` has ended: half a second of frames in which it takes little time.
class HolePicture : public engine::Drawable {
public:
    explicit HolePicture(std::shared_ptr<const HoleScene> scene);
    ~HolePicture() override;
    engine::Routine show(engine::Scenery& scenery);
    void showAtOnce(engine::Scenery& scenery);

    void prepare(engine::Scenery& scenery, const engine::View& view) override;
    void draw(engine::Scenery& scenery, const engine::View& view, engine::DrawList& list) override;
    void receive(const engine::View& view, const Vec3& low, const Vec3& high, const engine::DrawItem& decal,
                 engine::DrawList& list) override;
    GroundMarks marks;
    std::optional<Vec3> goldenTree;  // 150 yards from the cup; short holes have none
    bool showsPlants = true;
    bool showsMirror = true;   // false: the water shows only its own colour
    bool renewsMirror = true;  // false keeps the last one: a hand on the ball needs the time more
    const GroundHeights& heights() const { return groundHeights; }
    bool isFelt() const { return hasFelt; }  // mini golf: the ground has rails

private:
    void takeShades(engine::Scenery& scenery, const std::string& name);
    void driftClouds(engine::Scenery& scenery);
    Vec2 cloudDrift{0};
    double driftedAt = 0;
    engine::Scenery* scenery = nullptr;      // where it is shown
    std::shared_ptr<const HoleScene> scene;  // until then
    GroundHeights groundHeights;
    bool hasFelt;
    std::unique_ptr<GroundRenderer> groundRenderer;
    std::unique_ptr<PlantRenderer> plants;
    std::unique_ptr<LandmarkRenderer> landmarks;
    std::unique_ptr<WaterRenderer> water;
    std::unique_ptr<TuftRenderer> tufts;
    std::unique_ptr<MarkRenderer> markRenderer;
};

// Draws a tiny hole with everything that one can have, out of sight, so that the shaders are ready and no frame waits
// for them when a hole comes. Takes a quarter of a second: for start-up, under the loading screen.
void rehearseHole(engine::Scenery& scenery);

}
