#include "core/AnalyticsServiceApi.h"

#include "core/services/ServiceIfAny.h"

namespace Game::AnalyticsUtils {

AnalyticsServiceApi* getAnalyticsService() { return serviceIfAny<AnalyticsServiceApi>(); }

void post(const std::string& name, const AnalyticsParameters& parameters) try {
    if (auto* analytics = getAnalyticsService()) analytics->postGeneralEventWithDefaultUser(name, parameters);
} catch (...) {
    reportFailure(Failure::current());
}

void flushAnalytics() try {
    if (auto* analytics = getAnalyticsService()) analytics->flush();
} catch (...) {
    reportFailure(Failure::current());
}

}
