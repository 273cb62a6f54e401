#pragma once
#include "engine/picture/Scenery.h"
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// A bird in the air: its node is where it is and where it flies, the node's scale is its span in feet. All birds of a
// world beat their wings in one draw.
class BirdWings : public Component {
public:
    float beats = 2.6f;  // a second; between them it glides

    static void describe(auto& f) { f.optional("beats", &BirdWings::beats); }

private:
    friend class FlyingBirds;
    void enabled() override;
    void disabled() override;
    float phase = 0;
};

}
