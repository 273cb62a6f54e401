#pragma once
#include "Phone.h"
#include "engine/net/Network.h"
#include "models/User.h"
#include "net/services/BuildSettings.h"

namespace Game {

// What analytics has heard of this player, as its page shows it, from the latest event of that name on. Empty if none
// comes within a minute.
inline std::string toldOf(Phone& phone, const std::string& event) {
    World::Scope inHand(phone.world);
    for (int tries = 0; tries < 30; ++tries) {
        const auto answer = phone.world.part<Network>().send(
            {.url = phone.world.part<BuildSettings>().fallbackGameServerUrl + "/collect/" + phone.user()->id});
        phone.runUntil([&] { return !answer.isPending(); });
        const std::string& page = answer.value().body;
        if (const auto at = page.rfind(event); at != page.npos) return page.substr(at);
        phone.rest(2);
    }
    return "";
}

}
