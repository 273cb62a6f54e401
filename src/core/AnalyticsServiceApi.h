#pragma once
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "engine/describe/Json.h"

namespace Game {

// Where features tell what players do.
class AnalyticsServiceApi {
public:
    virtual ~AnalyticsServiceApi() = default;
    // On behalf of the present player.
    virtual void postGeneralEventWithDefaultUser(const std::string& name, const Json::Object& parameters) = 0;
};

namespace AnalyticsUtils {

// None during start-up and soft restarts.
inline AnalyticsServiceApi* getAnalyticsService() {
    ServiceLocator* services = ServiceLocator::instance();
    return services && services->hasService<AnalyticsServiceApi>() ? &services->getService<AnalyticsServiceApi>()
                                                                   : nullptr;
}

// The usual way to tell something. Nothing where there is no service, and never a failure of the caller's:
//     AnalyticsUtils::post("enter-menu", {{"MENU", "BATTLE"}});
inline void post(const std::string& name, const Json::Object& parameters = {}) try {
    if (auto* analytics = getAnalyticsService()) analytics->postGeneralEventWithDefaultUser(name, parameters);
} catch (...) {
    reportFailure(Failure::current());
}
}

}
