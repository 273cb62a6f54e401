#pragma once
#include "models/Pins.h"
#include "play/input/Golfer.h"

// What the states share in which a ball is pulled back.
namespace Game::ShotGesture {

// Seconds of the meter's needle for there and back. `ballStat` is the one that speeds it up; a mode may add to it.
float needleRoundTrip(const Golfer& golfer, BallStatType ballStat, const Object* mode);

// While a finger holds the ball, the picture spares what nobody looks at.
void setBallDragState(bool isInDrag);

}
