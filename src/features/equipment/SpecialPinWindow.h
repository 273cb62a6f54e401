#pragma once
#include "models/Pins.h"
#include "ui/views/UIView.h"

namespace Game {

// About a practice pin of which the player has so many. Where the running mode knows practice, it is also the way into it
// and out of it.
ViewPromise openSpecialPinWindow(SpecialPin pin, int quantity);

}
