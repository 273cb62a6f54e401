#pragma once
#include "analytics/PushEvents.h"
#include "core/events/EventHub.h"
#include "engine/object/Object.h"

namespace Game {

// The client of the push service. It works once the player has agreed: the device then has a token, and while the game
// is in the background it receives messages from others.
class PushService : public Object {
public:
    explicit PushService(std::string appId);
    ~PushService() override;

    Promise<> giveConsent();
    Promise<bool> setExternalUserId(const std::string& userId);  // false if the service has no consent

private:
    void startAsking();
    std::vector<std::string> takeLines();
    void read(const std::string& answer);

    const std::string appId;
    std::string token;
    Published<NotificationTokenEvent> tokenChanged;
    std::vector<std::string> lines;  // messages that have not been shown yet
    Instant nextAsk{};
    bool isFirstAsk = true, isAsking = false;
};

}
