#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// Close behind the ball while a full shot is swung. Done when it has arrived; with a quick transition, at once.
class SwingCameraSequence : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override {}
};

}
