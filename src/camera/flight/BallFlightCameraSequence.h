#pragma once
#include "camera/flight/ShotPartsCameraSequence.h"

namespace Game {

// The camera of a full shot: from the tee, down with the ball or from the fairway, and then with it to the hole.
class BallFlightCameraSequence final : public ShotPartsCameraSequence {
public:
    void created() override;

private:
    ShotPartCameraSequence& firstPart() override;
    ShotPartCameraSequence* partAfter(const ShotPartCameraSequence& part) override;
    void resultIsKnown() override;
    bool celebrates() const override;
    bool isFirstBounceOutOfBounds() const;

    Ref<ShotPartCameraSequence> tee, fairway, descent, lineup, top, outOfBounds, trial;
};
}
