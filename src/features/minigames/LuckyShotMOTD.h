#pragma once
#include <string>

#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// Tells of a new event of the lucky shot, at BlueprintPaths::LuckyShotMOTD. It does not open when there is none.
struct LuckyShotMOTDLoadData {
    Promise<bool> dismissPromise{"lucky shot message"};  // true when the player goes there, false when it has closed
    std::string description, buttonText;                 // empty for those of the window
};

}
