#pragma once
#include "analytics/AnalyticsProvider.h"
#include "analytics/PushService.h"

namespace Game {

// Starts the push service once the player has answered the question about consent. The answer itself does not matter,
// because messages from friends are no advertising. It takes no events.
class OneSignalAnalyticsProvider final : public AnalyticsProvider {
public:
    OneSignalAnalyticsProvider();
    void initialize(const GameData&) override;
    void handleUserLogin(const User& user) override;
    void postEvent(GeneralAnalyticsEvent&) override {}
    void postEvent(AdAnalyticsEvent&) override {}
    void postEvent(SpendAnalyticsEvent&) override {}
    bool updateUserProfile(const User&, const AnalyticsParameters&) override { return true; }

private:
    void handleTargetAdsConsentStateUpdatedEvent(bool targetedAdsAllowed);

    PushService push;
    std::string userId;  // empty before the login
};

}
