#pragma once
#include "analytics/AnalyticsProvider.h"

namespace Game {

// Sends what players do to the product analytics, once the player has played for some seconds, and keeps the player
// profiles there.
class MixPanelAnalyticsProvider final : public AnalyticsProvider {
public:
    static constexpr std::int64_t STARTUP_DELAY_SECONDS = 10;  // after the login; then the start counts as over

    void initialize(const GameData& globalGameData) override;
    void handleUserLogin(const User& user) override;
    void postEvent(GeneralAnalyticsEvent& thisEvent) override;
    bool updateUserProfile(const User& user, const AnalyticsParameters& details) override;
    void flush() override;
    void cleanup() override;
    void sendUserProfile(AnalyticsParameters& details) override;
    void handlePeriodicPingEvent() override;

    static void trackPeoplePropertiesForPurchases(float price);  // dollars
    // Sets a property of the current player. Works even when everything else is switched off.
    static void setPeopleProperty(const std::string& property, const std::string& value);

private:
    Duration flushInterval{};
    Instant lastFlush{};
    std::optional<Instant> startupTime;  // when the player logged in
    bool hasIncrementedUserLogin = false;
};

}
