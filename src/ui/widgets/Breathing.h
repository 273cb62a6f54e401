#pragma once
#include "engine/interface/Element.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// What this stands on grows smaller and larger without end, slowly: something is on its way. It keeps still for players
// who want less motion.
class Breathing final : public Component {
public:
    float least = 0.9f;  // of its size
    float seconds = 1;   // one way

    void started() override;
    static void describe(Fields<Breathing>& f);
};

}
