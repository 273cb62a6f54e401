#pragma once
#include "Visit.h"

namespace Game {

// Does what a line of a visit says: "tap", with the words "store". What else a step can be stands in VisitSteps.cpp. Throws
// when it can't be done because the line makes no sense.
void doStep(Visit& visit, const std::string& what, const std::string& words);

}
