#pragma once
#include "core/services/ServiceLocator.h"
#include "engine/text/PlainText.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// The league's division from which on clubs are open. None if the host has written no number.
inline std::optional<int> divisionForClubs() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto setting = gameData ? gameData->getSetting("clubsUnlockDivisionId") : std::nullopt;
    return readNumber<int>(setting.value_or("2"));
}

}
