#pragma once
#include "analytics/AnalyticsProvider.h"
#include "debug/DebugServiceApi.h"

namespace Game {

// Writes the events that the support team asks about into the player's log on the game server: logins, breaks, and
// everything about purchases.
class ServerLogAnalyticsProvider final : public AnalyticsProvider {
public:
    ServerLogAnalyticsProvider();
    void postEvent(GeneralAnalyticsEvent& thisEvent) override;
    void postEvent(SpendAnalyticsEvent& thisEvent) override;
    bool updateUserProfile(const User& user, const AnalyticsParameters& details) override;

private:
    DebugServiceApi& debugService;
};

}
