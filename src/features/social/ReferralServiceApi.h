#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// Tells the server whom the player has invited. ReferralUserDataUpdatedEvent brings the player's own code.
class ReferralServiceApi {
public:
    virtual ~ReferralServiceApi() = default;
    virtual Promise<> sendReferUsers(const std::vector<std::string>& userIdsReferred) = 0;  // their ids on the network
};

}
