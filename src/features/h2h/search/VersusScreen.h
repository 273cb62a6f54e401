#pragma once
#include <memory>
#include <optional>
#include <string>

#include "models/GlobalGameData.h"

namespace Game {

// The data with which the search for an opponent is opened (loadingVsMatch). The fee is taken when
// there is an opponent.
struct VersusData {
    std::shared_ptr<const H2HConfigItem> tour;
    CurrencyType currency = CurrencyType::Virtual;
    std::string rematchMatchId;  // of a rematch that has been made already: nobody is searched
    std::string userLobbyId;     // of a friend's lobby
    bool usingMasteryPin = false;
};

}
