#pragma once
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// What counts on a hole and can't be seen, as lines on its ground, for designers. Shown while the hole's
// BoundaryManager says RenderBounds. Stands below the HoleScenery.
//     white    the limit of play, and the line through its middle      blue   hazards
//     yellow   where the camera may go                                 red    what does not belong to this hole
//     by kind  each ground as balls feel it                            brown  trunks
class HoleLines final : public Component {
public:
    static void describe(Fields<HoleLines>&) {}

private:
    void update() override;
    void draw();
    bool isDrawn = false;
};

}
