#pragma once
#include <memory>
#include <optional>
#include <string>

#include "models/GlobalGameData.h"

namespace Game {

// The search for an opponent, at loadingVsMatch (MatchScreens.h). The fee is taken when there is one.
struct VersusData {
    std::shared_ptr<const H2HConfigItem> tour;
    CurrencyType currency = CurrencyType::Virtual;
    std::string rematchMatchId;  // of a rematch that has been made already: nobody is searched
    std::string userLobbyId;     // of a friend's lobby
    bool usingMasteryPin = false;
};

}
