#pragma once
#include <map>
#include <string>

#include "core/services/ServiceLocator.h"

namespace Game {

// Where features tell what players do.
class AnalyticsServiceApi {
public:
    virtual ~AnalyticsServiceApi() = default;
    // On behalf of the present player.
    virtual void postGeneralEventWithDefaultUser(const std::string& name,
                                                 const std::map<std::string, std::string>& parameters) = 0;
    void postGeneralEventWithDefaultUser(const std::string& name, const std::string& key, const std::string& value) {
        postGeneralEventWithDefaultUser(name, {{key, value}});
    }
};

namespace AnalyticsUtils {

// None during start-up and soft restarts.
inline AnalyticsServiceApi* getAnalyticsService() {
    ServiceLocator* services = ServiceLocator::instance();
    return services && services->hasService<AnalyticsServiceApi>() ? &services->getService<AnalyticsServiceApi>()
                                                                   : nullptr;
}

}

}
