#pragma once
#include "core/AnalyticsParameters.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"

namespace Game {

struct AnalyticsEvent;
struct User;
struct UserSummary;

// Takes the analytics events of all features. None of these methods ever throws into the calling code.
class AnalyticsServiceApi {
public:
    virtual ~AnalyticsServiceApi() = default;
    // These add the current player to the event.
    virtual void postGeneralEventWithDefaultUser(const std::string& name, const AnalyticsParameters& parameters) = 0;
    virtual void postSpendEventWithDefaultUser(float /*dollars*/, const AnalyticsParameters&) {}
    virtual void postAdEventWithDefaultUser(const std::string& /*name*/, double /*amount*/,
                                            const std::string& /*currency*/) {}

    virtual void postAnalyticsEvent(const std::shared_ptr<AnalyticsEvent>&) {}
    // Call these when facts about a player have changed.
    virtual void postUserProfileUpdate(const std::shared_ptr<const User>&) {}
    virtual void postUserSummaryUpdate(const std::shared_ptr<const User>&, const UserSummary&) {}
    virtual void flush() {}  // sends the events that still wait for their services
};

namespace AnalyticsUtils {

// None during start-up and soft restarts.
AnalyticsServiceApi* getAnalyticsService();

// The usual way to post an event. It does nothing if there is no service, and never throws:
//     AnalyticsUtils::post("enter-menu", {{"MENU", "BATTLE"}});
void post(const std::string& name, const AnalyticsParameters& parameters = {});
// Sends waiting events. Call it at a moment when a longer frame disturbs nobody.
void flushAnalytics();

}

}
