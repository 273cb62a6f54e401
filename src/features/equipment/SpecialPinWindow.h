#pragma once
#include "models/Pins.h"
#include "ui/views/UIView.h"

namespace Game {

// Opens the window about a practice pin. `quantity` is how many of them the player has. If the running mode has
// practice, the window can also start and end it.
ViewPromise openSpecialPinWindow(SpecialPin pin, int quantity);

}
