#pragma once
#include "analytics/PushEvents.h"
#include "core/events/Published.h"
#include "engine/object/Object.h"

namespace Game {

// The push service's side in the game. It works once the player's consent is given: then the device has a token, and
// while the game is put aside it brings what others say to him.
class PushService : public Object {
public:
    explicit PushService(std::string appId);
    ~PushService() override;

    Promise<> giveConsent();
    Promise<bool> setExternalUserId(const std::string& userId);  // false when the service knows no consent

private:
    void startAsking();
    std::vector<std::string> takeLines();
    void read(const std::string& answer);

    const std::string appId;
    std::string token;
    Published<NotificationTokenEvent> tokenChanged;
    std::vector<std::string> lines;  // not yet shown
    Instant nextAsk{};
    bool isFirstAsk = true, isAsking = false;
};

}
