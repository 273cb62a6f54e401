#pragma once
#include "analytics/AnalyticsProvider.h"
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Whether the device has what the analytics of its maker needs.
enum class DependencyStatus {
    Available,
    UnavailableDisabled,
    UnavailableInvalid,
    UnavailableMissing,
    UnavailablePermission,
    UnavailableUpdateRequired,
    UnavailableUpdating,
    UnavailableOther
};

// Finds this out once, for everyone who asks.
class FirebaseInitializerManager : public SceneBehaviourSingleton<FirebaseInitializerManager> {
public:
    Promise<DependencyStatus> initFirebase();  // if the check fails, the answer is "not available"

private:
    std::optional<Promise<DependencyStatus>> internalInitPromise;
};

// Sends events to the analytics of the device's maker, which accepts little: the 25 most important parameters of an
// event, and 20 properties of a player. The player can switch it off in the settings.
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

    static void setGoogleAnalyticsEnabled(bool isOn);  // the player's choice, kept on this device
    static bool isGoogleAnalyticsEnabled();

    // Turns "view-store-item" into "view_store_item": each run of other characters becomes one "_".
    static std::string sanitizeEventName(const std::string& input);
    // Picks the most important values, and turns each into a text.
    static Json::Object selectEventParameters(const AnalyticsParameters& all);
    static Json::Object selectUserProperties(const AnalyticsParameters& all);
};

}
