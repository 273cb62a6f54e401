#pragma once
#include "core/events/EventBus.h"

namespace Game {

class GolfCameraSequence;

// A sequence has become the current one and begins now; none when the cameras were reset.
struct CameraCutToSequenceEvent : EventBase {
    explicit CameraCutToSequenceEvent(GolfCameraSequence* sequence) : cutCameraSequence(sequence) {}
    GolfCameraSequence* const cutCameraSequence;
};

}
