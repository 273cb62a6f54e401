#pragma once
#include "analytics/AnalyticsProvider.h"
#include "analytics/Attribution.h"

namespace Game {

// Tells the service for installs which milestones a player has reached, and what they pay. Always on.
class AdjustAnalyticsProvider final : public AnalyticsProvider {
public:
    AdjustAnalyticsProvider();
    void initialize(const GameData&) override;
    void postEvent(GeneralAnalyticsEvent& thisEvent) override;
    void postEvent(SpendAnalyticsEvent& thisEvent) override;
    void flush() override { installs.flush(); }
    void handlePeriodicPingEvent() override;

    // The web address at which the service forgets the player who opens it.
    static std::string adjustForgetMeUrls();

private:
    AttributionService installs;
    bool isEnabled = false;
};

// Tells the service for campaigns, which brings players back by links, which milestones a player has reached, and what
// they pay. It also hears what ads have earned.
class AppsFlyerAnalyticsProvider final : public AnalyticsProvider {
public:
    AppsFlyerAnalyticsProvider();
    void initialize(const GameData& globalGameData) override;
    void handleUserLogin(const User& user) override;
    void postEvent(GeneralAnalyticsEvent& thisEvent) override;
    void postEvent(SpendAnalyticsEvent& thisEvent) override;
    void flush() override { campaigns.flush(); }
    void handlePeriodicPingEvent() override;

private:
    void sendAdRevenue(const GeneralAnalyticsEvent& film);

    AttributionService campaigns;
    bool isEnabled = false;
};

}
