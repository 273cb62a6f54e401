#pragma once
#include "account/FacebookServiceApi.h"
#include "analytics/AnalyticsProvider.h"
#include "core/services/ServiceLocator.h"

namespace Game {

// Sends what players do and buy to the social network's own statistics. `startupProviders` does not include it.
class FacebookAnalyticsProvider final : public AnalyticsProvider {
public:
    FacebookAnalyticsProvider() { readyForEvents(); }
    void initialize(const GameData&) override {}
    void handleUserLogin(const User&) override {}
    void postEvent(GeneralAnalyticsEvent& thisEvent) override {
        getService<FacebookServiceApi>().logAppEvent(thisEvent.eventName, 0.0f, parametersOf(thisEvent));
    }
    void postEvent(AdAnalyticsEvent&) override {}
    void postEvent(SpendAnalyticsEvent& thisEvent) override {
        getService<FacebookServiceApi>().logPurchase(thisEvent.spendValue, "USD", parametersOf(thisEvent));
    }
    bool updateUserProfile(const User&, const AnalyticsParameters&) override { return true; }

private:
    static Json::Object parametersOf(AnalyticsEvent& event) {
        event.updateUserInfo();
        Json::Object all;
        for (auto& [name, value] : event.parameters) all[name] = value.toJson();
        return all;
    }
};

}
