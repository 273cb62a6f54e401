#pragma once
#include <string>

#include "engine/describe/Fields.h"

namespace Game {

// The language in which a player plays, such as "de". Empty until the player's game has asked for its texts.
struct PlayerLanguage {
    std::string language;
    static void describe(engine::Fields<PlayerLanguage>& f) { f("language", &PlayerLanguage::language); }
};

}
