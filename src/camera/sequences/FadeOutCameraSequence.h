#pragma once
#include "camera/GolfCameraSequence.h"

namespace Game {

// Holds the last view for two seconds. At their end the screen turns black, so that nobody sees an empty picture.
class FadeOutCameraSequence final : public GolfCameraSequence {
public:
    void Setup() override;
    void Play() override {}
    void cancelSequence() override;
};

}
