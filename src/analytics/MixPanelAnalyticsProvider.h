#pragma once
#include "analytics/AnalyticsProvider.h"
#include "analytics/ProductAnalytics.h"

namespace Game {

// Tells the product analytics what players do, once somebody has played for some seconds, and keeps their profiles
// there.
class MixPanelAnalyticsProvider final : public AnalyticsProvider {
public:
    static constexpr std::int64_t STARTUP_DELAY_SECONDS = 10;  // after the login; then the start is over

    MixPanelAnalyticsProvider();
    void initialize(const GameData& globalGameData) override;
    void handleUserLogin(const User& user) override;
    void postEvent(GeneralAnalyticsEvent& thisEvent) override;
    void postEvent(AdAnalyticsEvent&) override {}
    void postEvent(SpendAnalyticsEvent&) override {}
    bool updateUserProfile(const User& user, const Json::Object& details) override;
    void flush() override;
    void cleanup() override;
    void sendUserProfile(Json::Object& details) override;
    void handlePeriodicPingEvent() override;

    void trackPeoplePropertiesForPurchases(float price);  // dollars

private:
    std::string distinctId() const;

    ProductAnalytics analytics;
    Duration flushInterval{};
    Instant lastFlush{};
    std::optional<Instant> startupTime;  // of the login
    bool isEnabled = false, hasIncrementedUserLogin = false;
};

}
