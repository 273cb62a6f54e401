#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// Holds the last view for two seconds, at whose end the screen turns black: nobody looks at nothing.
class FadeOutCameraSequence final : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override {}
    void cancelSequence() override;
};

}
