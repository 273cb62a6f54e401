#pragma once
#include "analytics/AnalyticsProvider.h"
#include "analytics/PushService.h"

namespace Game {

// Joins the push service as soon as the player has signed in. It waits for no consent to advertising, because messages
// from friends are none; the settings switch them off. It takes no events.
class OneSignalAnalyticsProvider final : public AnalyticsProvider {
public:
    OneSignalAnalyticsProvider();
    void initialize(const GameData&) override {}
    void handleUserLogin(const User& user) override;
    void postEvent(GeneralAnalyticsEvent&) override {}
    void postEvent(AdAnalyticsEvent&) override {}
    void postEvent(SpendAnalyticsEvent&) override {}
    bool updateUserProfile(const User&, const AnalyticsParameters&) override { return true; }

private:
    void join();

    PushService push;
    std::string userId;
};

}
