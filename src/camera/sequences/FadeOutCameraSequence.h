#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// Holds the last view while the screen turns black. Done after two seconds.
class FadeOutCameraSequence final : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override {}
    void cancelSequence() override;
};

}
