#pragma once
#include "analytics/AnalyticsProvider.h"

namespace Game {

// Takes all events from the start, and sends them nowhere. A test that needs the events overrides some of its methods.
class MockAnalyticsProvider : public AnalyticsProvider {
public:
    MockAnalyticsProvider() { readyForEvents(); }
};

}
