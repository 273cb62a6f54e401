#include "core/AnalyticsServiceApi.h"

namespace Game::AnalyticsUtils {

AnalyticsServiceApi* getAnalyticsService() {
    ServiceLocator* services = ServiceLocator::instance();
    return services && services->hasService<AnalyticsServiceApi>() ? &services->getService<AnalyticsServiceApi>()
                                                                   : nullptr;
}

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
