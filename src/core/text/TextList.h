#pragma once
#include "core/text/Translation.h"

namespace Game {

// Adds to "Missions, Leagues" what comes next, with the comma of the player's language.
inline void addToList(std::string& list, const std::string& next) {
    list = list.empty() ? next : translate("common", "name-and-next", {{"first", list}, {"next", next}});
}

}
