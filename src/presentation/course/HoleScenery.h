#pragma once
#include "engine/world/Component.h"
#include "presentation/course/HolePicture.h"

namespace Game {

// Shows the hole at whose root it sits, for as long as that exists. Its files are read in the background; in a world without
// a graphics device there is nothing to see, and nothing is read.
class HoleScenery final : public engine::Component {
public:
    void showHole(const std::string& path);  // "courses/whisper/hole-03"
    HolePicture* picture() const { return shown.get(); }  // none until it is there
    engine::Event<HolePicture&> onShown;

    static void describe(engine::Fields<HoleScenery>& f) { f.method("showHole", &HoleScenery::showHole); }

private:
    void destroyed() override { shown.reset(); }
    std::unique_ptr<HolePicture> shown;
};

}
