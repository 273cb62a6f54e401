/*
 * Hands each event to the network's service as soon as it is posted, a general one by its name and
 * a purchase by its value. Both go through parametersOf, which also changes the event it is given.
 */
#pragma once
#include "account/FacebookServiceApi.h"
#include "analytics/AnalyticsProvider.h"
#include "core/services/ServiceLocator.h"

namespace Game {

// Sends what players do and buy to the social network's own statistics. `startupProviders` does not include it.
class FacebookAnalyticsProvider final : public AnalyticsProvider {
public:
    FacebookAnalyticsProvider() { readyForEvents(); }
    void postEvent(GeneralAnalyticsEvent& thisEvent) override {
        getService<FacebookServiceApi>().logAppEvent(thisEvent.eventName, 0.0f, parametersOf(thisEvent));
    }
    void postEvent(SpendAnalyticsEvent& thisEvent) override {
        getService<FacebookServiceApi>().logPurchase(thisEvent.spendValue, "USD", parametersOf(thisEvent));
    }

private:
    static Json::Object parametersOf(AnalyticsEvent& event) {
        // Comes before the copy, so that whatever it writes into the parameters is sent too.
        event.updateUserInfo();
        Json::Object all;
        for (auto& [name, value] : event.parameters) all[name] = value.toJson();
        return all;
    }
};

}
