#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// Who brought whom. ReferralUserDataUpdatedEvent tells the player's own code.
class ReferralServiceApi {
public:
    virtual ~ReferralServiceApi() = default;
    virtual Promise<> sendReferUsers(const std::vector<std::string>& userIdsReferred) = 0;  // ids of the network
};

}
