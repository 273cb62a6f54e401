#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// Close behind the ball, towards the hole, while a putt is lined up and swung. Done when it has arrived.
class PuttingSwingCameraSequence final : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override {}
};

}
