#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

// What the server's developers have switched for a player. The client keeps it with his document and reads none of it.
struct DebugSettings {
    Map<std::string, std::string> settings;
    static void describe(Fields<DebugSettings>& f) { f("settings", &DebugSettings::settings); }
};

}
