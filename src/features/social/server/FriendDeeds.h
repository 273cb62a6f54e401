#pragma once
#include <string>

#include "engine/time/Time.h"

namespace Game {

// What residents do with a player, told in his call as players' deeds are. By themselves they need none of it: it is
// for who wants one of them to do something now, such as a test.
//     server.tell(call, ResidentAsksToBeFriends{residentId});
struct ResidentComesOnline {  // also outside of his hours
    std::string residentId;
    engine::Duration stays = std::chrono::hours(1);
};
struct ResidentAsksToBeFriends {
    std::string residentId;
};
struct ResidentSendsGift {  // the player finds it at once
    std::string residentId;
};
struct ResidentChallenges {  // to a match, on a tour that the player can pay
    std::string residentId;
};

}
