#pragma once
#include "core/events/EventBus.h"

namespace Game {

class Golfer;

struct GolferActiveClubChangedEvent : EventBase {
    Golfer* golfer = nullptr;
    bool aiming = false;  // the change came from dragging the aim
};
struct GolferTookShotEvent : EventBase {
    Golfer* golfer = nullptr;
};
struct GolfersBallSimCompleteEvent : EventBase {
    Golfer* golfer = nullptr;
};
struct RequestFindShotToSinkBallEvent : EventBase {};

}
