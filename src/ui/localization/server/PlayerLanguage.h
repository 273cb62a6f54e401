#pragma once
#include <string>

#include "engine/describe/Fields.h"

namespace Game {

// Of a player: the one in which he plays, "de". Empty until his game has asked for its texts.
struct PlayerLanguage {
    std::string language;
    static void describe(engine::Fields<PlayerLanguage>& f) { f("language", &PlayerLanguage::language); }
};

}
