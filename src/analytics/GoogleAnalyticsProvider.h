#pragma once
#include "analytics/AnalyticsProvider.h"

namespace Game {

// Tells the analytics of the device's maker, which takes little: of each event the 25 parameters that matter most, of a
// player 20 properties. He can switch it off in the settings, for as long as the game runs.
class GoogleAnalyticsProvider final : public AnalyticsProvider {
public:
    GoogleAnalyticsProvider();
    void initialize(const GameData& globalGameData) override;
    void handleUserLogin(const User& user) override;
    void postEvent(GeneralAnalyticsEvent& thisEvent) override;
    void postEvent(AdAnalyticsEvent& thisEvent) override;
    void postEvent(SpendAnalyticsEvent& thisEvent) override;
    bool updateUserProfile(const User& user, const AnalyticsParameters& details) override;
    void flush() override;
    void handlePeriodicPingEvent() override;

    static void setGoogleAnalyticsEnabled(bool isOn);
    static bool isGoogleAnalyticsEnabled();

    // "view-store-item" becomes "view_store_item": each run of other characters one "_".
    static std::string sanitizeEventName(const std::string& input);
    // The most important ones first, each as its text.
    static Json::Object selectEventParameters(const AnalyticsParameters& all);
    static Json::Object selectUserProperties(const AnalyticsParameters& all);
};

}
