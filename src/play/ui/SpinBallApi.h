#pragma once
#include "engine/object/Event.h"

namespace Game {

using namespace engine;

// A ball on the interface that shows where it will be struck, and lets a finger choose the place. Spins go from -1 to
// 1: forward and to the right.
class SpinBallApi {
public:
    virtual ~SpinBallApi() = default;
    virtual void setBall(const std::string& ballId) = 0;
    virtual void spin(float forwardSpin, float sideSpin) = 0;
    Event<float, float> spinDragged;
};

}
