#pragma once
#include "../../Phone.h"
#include "core/services/ServiceLocator.h"
#include "features/h2h/H2HServiceApi.h"

namespace Game {

inline std::string matchOf(Phone& phone) {  // that the player is in; empty without one
    World::Scope inHand(phone.world);
    const auto session = getService<H2HServiceApi>().getCurrentMatchSession();
    return session && !session->log.matchCompleteEvent() ? session->matchInfo->id : "";
}

}
