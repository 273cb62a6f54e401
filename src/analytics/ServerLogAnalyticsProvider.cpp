/*
 * Turns analytics events into lines of text for the player's log on the server. General events
 * pass a filter by name, while spend events and profile updates go through unfiltered. The letter
 * in brackets tells which way a line came: G, S or P.
 */
#include "analytics/ServerLogAnalyticsProvider.h"

#include <set>

#include "analytics/AnalyticsConstants.h"
#include "core/services/ServiceLocator.h"
#include "models/User.h"

namespace Game {

using namespace AnalyticsConstants::Event;

// A general event whose name is missing here is dropped without a word. The set holds views, so
// the names must live as long as it does.
static const std::set<std::string_view> eventsToLog{
    LOGIN,         FIRST_LOGIN_TODAY, PURCHASE_CONFIRM, FIRST_PURCHASE, REAL_MONEY_PURCHASE,
    PAUSED,        RESUMED,           VIEW_STORE_ITEM,  ADJUST_REVENUE, ADJUST_TRACKING_FAILURE,
    PURCHASE_FLOW, DLC_FAILURE,       STORE_FULFILL};

ServerLogAnalyticsProvider::ServerLogAnalyticsProvider() : debugService(getService<DebugServiceApi>()) {
    readyForEvents();
}

void ServerLogAnalyticsProvider::postEvent(GeneralAnalyticsEvent& thisEvent) {
    if (eventsToLog.contains(thisEvent.eventName))
        debugService.serverLog("ServerLogAnalytics(G) --> " + thisEvent.getSimpleString()).ifPossible();
}

void ServerLogAnalyticsProvider::postEvent(SpendAnalyticsEvent& thisEvent) {
    debugService.serverLog("ServerLogAnalytics(S) --> " + thisEvent.getSimpleString()).ifPossible();
}

// Returns true whether or not the line reaches the log.
bool ServerLogAnalyticsProvider::updateUserProfile(const User& user, const AnalyticsParameters& details) {
    debugService.serverLog("ServerLogAnalytics(P) --> (User=" + user.id + ")" + parameterText(details)).ifPossible();
    return true;
}

}
