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

// A text that is written in several languages, in one of them. English stands in for what is missing, and any other
// language for English.
inline std::string textIn(const std::string& language, const Map<std::string, std::string>& byLanguage) {
    const std::string* text = byLanguage.get(language);
    if (!text) text = byLanguage.get("en");
    return text ? *text : byLanguage.empty() ? "" : byLanguage.begin()->second;
}
inline std::string textFor(ServerPlayer& player, const Map<std::string, std::string>& byLanguage) {
    return textIn(player.get<PlayerLanguage>().language, byLanguage);
}

}
