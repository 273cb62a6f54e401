#pragma once
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/InTime.h"
#include "models/PlayerFacts.h"

// What all places that show messages share.
namespace Game {

constexpr float longestWait = 3;  // seconds; what the network has not brought by then is shown another time

// Whether a message that sells the season pass is done with, because the player has the pass. The end of its link tells
// what happens then: "no_show" hides the message, "no_button" only its button.
inline bool isSoldOut(const std::string& link, std::string_view what) {
    if (link != "store/crestal_pass/" + std::string(what)) return false;
    return hasSeasonPass(player());
}

}
