#pragma once
#include "core/AnalyticsParameters.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"

namespace Game {

struct AnalyticsEvent;
struct User;
struct UserSummary;

// Where features tell what players do. Nothing here ever fails its caller.
class AnalyticsServiceApi {
public:
    virtual ~AnalyticsServiceApi() = default;
    // On behalf of the present player.
    virtual void postGeneralEventWithDefaultUser(const std::string& name, const AnalyticsParameters& parameters) = 0;
    virtual void postSpendEventWithDefaultUser(float /*dollars*/, const AnalyticsParameters&) {}
    virtual void postAdEventWithDefaultUser(const std::string& /*name*/, double /*amount*/,
                                            const std::string& /*currency*/) {}

    virtual void postAnalyticsEvent(const std::shared_ptr<AnalyticsEvent>&) {}
    // What is known of a player has changed.
    virtual void postUserProfileUpdate(const std::shared_ptr<const User>&) {}
    virtual void postUserSummaryUpdate(const std::shared_ptr<const User>&, const UserSummary&) {}
    virtual void flush() {}  // sends what the places that keep it still hold back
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
inline void post(const std::string& name, const AnalyticsParameters& parameters = {}) try {
    if (auto* analytics = getAnalyticsService()) analytics->postGeneralEventWithDefaultUser(name, parameters);
} catch (...) {
    reportFailure(Failure::current());
}
// Sends what is held back, at a moment when a longer frame disturbs nobody.
inline void flushAnalytics() try {
    if (auto* analytics = getAnalyticsService()) analytics->flush();
} catch (...) {
    reportFailure(Failure::current());
}

}

}
