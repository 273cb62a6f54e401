#pragma once
#include "analytics/AnalyticsProvider.h"

namespace Game {

// Reports to the publisher's telemetry who plays on which device, and four moments of the game.
class BrontelAnalyticsProvider final : public AnalyticsProvider {
public:
    void initialize(const GameData&) override;
    void handleUserLogin(const User& user) override;
    void postEvent(GeneralAnalyticsEvent& thisEvent) override;
    void postEvent(AdAnalyticsEvent&) override {}
    void postEvent(SpendAnalyticsEvent&) override {}
    bool updateUserProfile(const User&, const AnalyticsParameters&) override { return true; }
    void flush() override;
    void cleanup() override;
    void handlePeriodicPingEvent() override;

    static std::string getTimeZone();  // "GMT+02:00"
};

}
