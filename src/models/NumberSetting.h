#pragma once
#include "engine/text/PlainText.h"
#include "models/GlobalGameData.h"

namespace Game {

// One of the game data's settings, which are texts, as a number: `usual` if there is none. What is no number counts as
// the usual one too, unless `unreadable` says otherwise.
template <class Number>
Number numberSetting(const GlobalGameData& gameData, const std::string& key, Number usual,
                     std::type_identity_t<std::optional<Number>> unreadable = {}) {
    const auto text = gameData.getSetting(key);
    return text ? engine::readNumber<Number>(*text).value_or(unreadable.value_or(usual)) : usual;
}
// For clients, whose game data may not have come yet.
template <class Number>
Number numberSetting(const std::shared_ptr<const GlobalGameData>& gameData, const std::string& key, Number usual,
                     std::type_identity_t<std::optional<Number>> unreadable = {}) {
    return gameData ? numberSetting(*gameData, key, usual, unreadable) : usual;
}

}
