#pragma once
#include <string>

namespace Game {

// "25%" as the player's language writes it: some have a narrow space before the sign, at which no line breaks.
std::string inPercent(std::string number);

}
