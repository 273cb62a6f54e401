#pragma once
#include <memory>
#include <optional>
#include <string>

#include "models/GlobalGameData.h"

namespace Game {

// With which the search for an opponent opens (BlueprintPaths::LoadingVsMatch). The fee is taken when there is one.
struct VersusData {
    std::shared_ptr<const H2HConfigItem> tour;
    CurrencyType currency = CurrencyType::Virtual;
    std::string rematchMatchId;  // of a match that both want once more: nobody is searched
    std::string userLobbyId;     // of a friend's
    bool usingMasteryPin = false;
};

}
