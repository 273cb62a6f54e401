#pragma once
#include <string>

namespace Game {

// Letters to the support: each opens in the player's own mail program, with what the support has to know.
class RuvuServiceApi {
public:
    virtual ~RuvuServiceApi() = default;
    virtual void sendHelpRequest() = 0;
    virtual void sendAccountDeletionRequest(const std::string& emailAddress) = 0;
};

}
