#pragma once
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

// The usual way to tell something; nothing where there is no service:
//     AnalyticsUtils::post("enter-menu", {{"MENU", "BATTLE"}});
inline void post(const std::string& name, const Json::Object& parameters = {}) {
    if (auto* analytics = getAnalyticsService()) analytics->postGeneralEventWithDefaultUser(name, parameters);
}
}

}
