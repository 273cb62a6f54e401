#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

// Settings that the server's developers have made for a player. The client stores them with the player's document and
// never reads them.
struct DebugSettings {
    Map<std::string, std::string> settings;
    static void describe(auto& f) { f("settings", &DebugSettings::settings); }
};

}
