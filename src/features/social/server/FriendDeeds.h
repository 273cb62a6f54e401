#pragma once
#include <string>

#include "engine/time/Time.h"

namespace Game {

// What residents do with a player, told in that player's call like the deeds of players. Residents do all this by
// themselves. These are for code that wants one of them to do something now, such as a test:
//     server.tell(call, ResidentAsksToBeFriends{residentId});
struct ResidentComesOnline {  // even outside of their hours
    std::string residentId;
    engine::Duration stays = std::chrono::hours(1);
};
struct ResidentAsksToBeFriends {
    std::string residentId;
};
struct ResidentSendsGift {  // it can be claimed at once
    std::string residentId;
};
struct ResidentChallenges {  // to a match, on a tour that the player can pay
    std::string residentId;
};

}
