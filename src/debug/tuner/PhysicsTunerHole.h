#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// The hole at which the physics tuner shoots. A pin without a collision box gets one here, so that it catches the ball.
class PhysicsTunerHole final : public Component {
public:
    Ref<Node> pin;

    void started() override;
    static void describe(auto& f) { f.optional("pin", &PhysicsTunerHole::pin); }
};

}
