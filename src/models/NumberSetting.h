#pragma once
#include "engine/text/PlainText.h"
#include "models/GlobalGameData.h"

namespace Game {

// One of the game data's settings, which are texts, as a number. The usual one holds where there is none.
inline int numberSetting(const GlobalGameData& gameData, const std::string& key, int usual) {
    return engine::readNumber<int>(gameData.getSetting(key).value_or("")).value_or(usual);
}

}
