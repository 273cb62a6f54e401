#pragma once
#include "engine/world/Component.h"
#include "presentation/course/HolePicture.h"

namespace Game {

// Shows the hole at whose root it sits, for as long as that exists. Its files are read in the background; in a world
// without a graphics device there is nothing to see, and nothing is read.
class HoleScenery final : public engine::Component {
public:
    std::string hole;  // "courses/whisper/hole-03"
    // None until it is there.
    HolePicture* picture() const { return shown.get(); }
    engine::Event<HolePicture&> onShown;
    bool hasFailed() const { return isBroken; }  // its files are missing or damaged
    void show(const std::string& hole);          // instead of what is there
    // What is made instead of read: on another thread, for that width of the ground's picture.
    using Source = std::function<HoleScene(int points)>;
    void show(const std::string& name, Source source);

    static void describe(engine::Fields<HoleScenery>& f) { f("hole", &HoleScenery::hole); }

private:
    void created() override;
    void lateUpdate() override;
    engine::Routine bring(std::string name, Source source);
    void destroyed() override { shown.reset(); }
    std::shared_ptr<HolePicture> shown;
    bool isBroken = false;
};

// The marks on the ground of the hole being played; none while there is no picture of it.
GroundMarks* groundMarks();

// How much higher the ground is drawn at a place than `felt`, where balls feel it: the net of triangles is coarse. 0
// without a picture, and around the cup, which is exact.
float drawnAbove(const Vec3& felt);
}
