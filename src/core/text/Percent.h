#pragma once
#include <string>

namespace Game {

// Writes "25%" in the way of the player's language. Some languages have a narrow space before the sign, at which the
// line must not break.
std::string inPercent(std::string number);

}
