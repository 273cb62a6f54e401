#pragma once
#include "analytics/AnalyticsProvider.h"
#include "analytics/AttributionService.h"

namespace Game {

// Tells the service for installs which milestones a player has reached, and what they pay. Always on.
class AdjustAnalyticsProvider final : public AnalyticsProvider {
public:
    AdjustAnalyticsProvider();
    void initialize(const GameData&) override;
    void handleUserLogin(const User&) override {}
    void postEvent(GeneralAnalyticsEvent& thisEvent) override;
    void postEvent(AdAnalyticsEvent&) override {}
    void postEvent(SpendAnalyticsEvent& thisEvent) override;
    bool updateUserProfile(const User&, const AnalyticsParameters&) override { return true; }
    void flush() override { installs.flush(); }
    void handlePeriodicPingEvent() override;

    // The web address at which the service forgets the player who opens it.
    static std::string adjustForgetMeUrls();

private:
    AttributionService installs;
    bool isEnabled = false;
};

}
