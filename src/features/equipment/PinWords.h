#pragma once
#include "models/Pins.h"

// What a pin does, in the player's language.
namespace Game {

struct StatPinWords {
    std::string gear;         // what it works on: "Driver + All irons"
    std::string description;  // "+5 accuracy for these clubs."
};
StatPinWords wordsOf(const StatPinProgressionItem& pin);

// When it pays, and where: "For a good score. Matches of tours 1-3/5".
std::string descriptionOf(const PropPinProgressionItem& pin);

}
