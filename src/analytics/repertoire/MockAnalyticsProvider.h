#pragma once
#include "analytics/AnalyticsProvider.h"

namespace Game {

// Takes everything from the start on, and sends it nowhere. A test that wants to know what comes changes some of it.
class MockAnalyticsProvider : public AnalyticsProvider {
public:
    MockAnalyticsProvider() { readyForEvents(); }
    void initialize(const GameData&) override {}
    void handleUserLogin(const User&) override {}
    void postEvent(GeneralAnalyticsEvent&) override {}
    void postEvent(AdAnalyticsEvent&) override {}
    void postEvent(SpendAnalyticsEvent&) override {}
    bool updateUserProfile(const User&, const AnalyticsParameters&) override { return true; }
};

}
