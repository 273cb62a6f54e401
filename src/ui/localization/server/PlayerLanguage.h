#pragma once
#include "models/Model.h"
#include "server/GameServer.h"

namespace Game {

// The language in which a player plays, such as "de". Empty until the player's game has asked for its texts.
struct PlayerLanguage {
    std::string language;
    static void describe(engine::Fields<PlayerLanguage>& f) { f("language", &PlayerLanguage::language); }
};

struct LanguageChosen {};  // by a newcomer's game, or in the settings

// A text that is written in several languages, as the player reads it. English stands in for what is missing.
inline std::string textFor(ServerPlayer& player, const Map<std::string, std::string>& byLanguage) {
    const std::string* text = byLanguage.get(player.get<PlayerLanguage>().language);
    if (!text) text = byLanguage.get("en");
    return text ? *text : byLanguage.empty() ? "" : byLanguage.begin()->second;
}

}
