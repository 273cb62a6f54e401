#pragma once
#include <string>

namespace Game {

// A resident sends the player a gift, who finds it at once. Told in the player's call, as FriendDeeds.h has it:
//     server.tell(call, ResidentSendsGift{residentId});
struct ResidentSendsGift {
    std::string residentId;
};

}
