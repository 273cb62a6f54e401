#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "ui/views/Window.h"

namespace Game {

using namespace engine;

// Announces a new event of the lucky shot. It does not open if there is none.
struct LuckyShotMOTDLoadData {
    Promise<bool> dismissPromise{"lucky shot message"};  // true if the player goes there, false if it was closed
    std::string description, buttonText;                 // if empty, the window has its own
};
inline constexpr Window<LuckyShotMOTDLoadData> luckyShotMotd{"Blueprints/Modals/MOTD/LuckyShotMOTD"};

}
