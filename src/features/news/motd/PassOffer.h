#pragma once
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "models/PlayerFacts.h"

namespace Game {

// Whether a message that sells the season pass is done with, because the player has the pass. The end of its link tells
// what happens then: "no_show" hides the message, "no_button" only its button.
inline bool isSoldOut(const std::string& link, std::string_view what) {
    if (link != "store/crestal_pass/" + std::string(what)) return false;
    return hasSeasonPass(player());
}

}
