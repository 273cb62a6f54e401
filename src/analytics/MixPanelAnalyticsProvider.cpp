#include "analytics/MixPanelAnalyticsProvider.h"

#include "analytics/AnalyticsConstants.h"
#include "analytics/CollectorKeys.h"
#include "core/text/NumberExtensions.h"
#include "core/time/TimeUtil.h"
#include "models/User.h"

namespace Game {

namespace Told = AnalyticsConstants::Parameter;

static constexpr Duration usualFlushInterval = 60s;

MixPanelAnalyticsProvider::MixPanelAnalyticsProvider() : analytics(World::current().part<CollectorKeys>().product) {}

void MixPanelAnalyticsProvider::initialize(const GameData& globalGameData) {
    const auto& config = globalGameData->analyticsClientConfig;
    const int seconds = config ? config->mixpanelFlushIntervalSeconds : 0;
    flushInterval = seconds > 0 ? Duration(std::chrono::seconds(seconds)) : usualFlushInterval;
    isEnabled = !config || !config->mixpanelDisabled;
    if (isEnabled) analytics.reset();
}

void MixPanelAnalyticsProvider::handleUserLogin(const User& user) {
    startupTime = TimeUtil::now();
    if (isEnabled) analytics.identify(user.id);
}

// The last event of the game's first seconds leaves on the ping after the one that ends them.
void MixPanelAnalyticsProvider::handlePeriodicPingEvent() {
    AnalyticsProvider::handlePeriodicPingEvent();
    const Instant now = TimeUtil::now();
    if (!isReadyForEvents() && startupTime && now - *startupTime > Seconds(STARTUP_DELAY_SECONDS)) readyForEvents();
    if (!isEnabled) return;
    if (now - lastFlush < flushInterval) return analytics.keep();
    lastFlush = now;
    analytics.flush();
}

std::string MixPanelAnalyticsProvider::distinctId() const {
    return analytics.distinctId().empty() ? AnalyticsConstants::Value::UNKNOWN : analytics.distinctId();
}

void MixPanelAnalyticsProvider::postEvent(GeneralAnalyticsEvent& thisEvent) {
    if (!isEnabled) return;
    thisEvent.addIfMissing(Told::MP_DISTINCTID, distinctId());
    thisEvent.addIfMissing(Told::MP_TIME, toSeconds(thisEvent.eventTime.time_since_epoch()));
    analytics.track(thisEvent.eventName, thisEvent.parameters);
}

void MixPanelAnalyticsProvider::sendUserProfile(Json::Object& details) {
    if (!isEnabled) return;
    details[Told::MP_DISTINCTID] = distinctId();
    AnalyticsProvider::sendUserProfile(details);
}

bool MixPanelAnalyticsProvider::updateUserProfile(const User& user, const Json::Object& details) {
    if (!isEnabled || !isReadyForEvents()) return false;
    analytics.set("$name", user.username);
    for (auto& [property, value] : details) analytics.set(property, value);
    if (!std::exchange(hasIncrementedUserLogin, true)) analytics.increment("TOTAL_LOGINS", 1);
    return true;
}

void MixPanelAnalyticsProvider::trackPeoplePropertiesForPurchases(float price) {
    if (!isEnabled) return;
    const double amount = toCulturalInvariantDouble(price);
    const LocalDate today = TimeUtil::instantToSystemDateTime(TimeUtil::now()).date;
    char date[16];  // 12/31/2026
    std::snprintf(date, sizeof date, "%02u/%02u/%04d", unsigned(today.month()), unsigned(today.day()),
                  int(today.year()));
    analytics.trackCharge(amount);
    analytics.setOnce("First Purchase", date);
    analytics.increment("Lifetime Revenue", amount);
    analytics.increment("Lifetime Purchases", 1);
    analytics.flush();
}

void MixPanelAnalyticsProvider::flush() {
    if (isEnabled) analytics.flush();
}

void MixPanelAnalyticsProvider::cleanup() {
    AnalyticsProvider::cleanup();
    flush();
}

}
