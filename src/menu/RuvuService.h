#pragma once
#include <string>

namespace Game {

// Writes mails to the support team. Each one opens in the player's own mail program, with the facts that the support
// team needs.
class RuvuServiceApi {
public:
    virtual ~RuvuServiceApi() = default;
    virtual bool hasAddress() const = 0;  // without one, the letters go nowhere
    virtual void sendHelpRequest() = 0;
    virtual void sendAccountDeletionRequest(const std::string& emailAddress) = 0;
};

class RuvuService final : public RuvuServiceApi {
public:
    bool hasAddress() const override;
    void sendHelpRequest() override;
    void sendAccountDeletionRequest(const std::string& emailAddress) override;
};

}
