/*
 * Turns events, profile changes and purchases into records for the product analytics and decides
 * when they leave the device. The client is a part of the world, so the static methods reach the
 * same one as the provider does. `initialize` has to come first, because it switches the client on
 * and gives it a made-up id, which the login then replaces with the player's. From there the
 * regular ping drives everything: it declares the provider ready some seconds after the login,
 * saves new records to disk, and sends them once the flush interval is over.
 */
#include "analytics/MixPanelAnalyticsProvider.h"

#include "analytics/AnalyticsConstants.h"
#include "analytics/Attribution.h"
#include "analytics/Collector.h"
#include "analytics/Outbox.h"
#include "core/text/Guid.h"
#include "core/text/NumberExtensions.h"
#include "core/time/TimeUtil.h"
#include "models/User.h"

namespace Game {

namespace Told = AnalyticsConstants::Parameter;

namespace {

constexpr Duration usualFlushInterval = 60s;

// The client of the product analytics, which records what a person does and keeps a profile of them. Until it knows the
// player it uses a made-up id. Events from that time are later added to the player. A part of the world.
class ProductAnalytics {
public:
    bool isEnabled = false;

    void reset() { id = newGuid(); }  // from now on it is a new person
    void identify(const std::string& userId) {
        if (id == userId) return;
        // This is told under the old id, with the new one as the name, so it has to happen before
        // `id` changes. With the made-up id "a1" and the player "42", the record has the id "a1"
        // and the name "42". Without an old id there is nothing to connect.
        if (!id.empty()) tell("identify", userId, nullptr);
        id = userId;
    }
    std::string distinctId() const { return id.empty() ? AnalyticsConstants::Value::UNKNOWN : id; }

    void track(const std::string& eventName, const Json::Object& properties) { tell("track", eventName, properties); }
    void set(const std::string& property, Json value) { tell("set", property, std::move(value)); }
    void setOnce(const std::string& property, Json value) { tell("once", property, std::move(value)); }  // or it stays
    void increment(const std::string& property, double by) { tell("add", property, by); }
    void trackCharge(double dollars) { tell("charge", "", dollars); }

    void keep() { outbox.keep(); }
    void flush() { outbox.flush(); }

private:
    // Each record takes the id of this moment, so what was told before the login stays under the
    // made-up id.
    void tell(const char* what, const std::string& name, Json value) { outbox.tell(what, id, name, std::move(value)); }

    Outbox outbox{"product", World::current().part<CollectorKeys>().product};
    std::string id;
};
ProductAnalytics& productAnalytics() { return World::current().part<ProductAnalytics>(); }

}

void MixPanelAnalyticsProvider::initialize(const GameData& globalGameData) {
    const auto& config = globalGameData->analyticsClientConfig;
    const int seconds = config ? config->mixpanelFlushIntervalSeconds : 0;
    // A missing config, 0 or a negative number all lead to the usual 60 seconds.
    flushInterval = seconds > 0 ? Duration(std::chrono::seconds(seconds)) : usualFlushInterval;
    // Without a config the client is on; it takes an explicit `mixpanelDisabled` to switch it off.
    productAnalytics().isEnabled = !config || !config->mixpanelDisabled;
    if (productAnalytics().isEnabled) productAnalytics().reset();
}

void MixPanelAnalyticsProvider::handleUserLogin(const User& user) {
    // Each login starts the delay anew, even while the client is off.
    startupTime = TimeUtil::now();
    if (productAnalytics().isEnabled) productAnalytics().identify(user.id);
}

// The provider only gets ready after it has sent, so the events of the game's first seconds leave with the next ping.
void MixPanelAnalyticsProvider::handlePeriodicPingEvent() {
    AnalyticsProvider::handlePeriodicPingEvent();
    const Instant now = TimeUtil::now();
    // This stands before the test of `isEnabled`, so the provider also gets ready when the client
    // is off; `postEvent` then drops the events. Exactly 10 seconds after the login is still too
    // early.
    if (!isReadyForEvents() && startupTime && now - *startupTime > Seconds(STARTUP_DELAY_SECONDS)) readyForEvents();
    if (!productAnalytics().isEnabled) return;
    // Between two flushes the new records are at least saved, so little is lost if the process is
    // killed. With an interval of 60 seconds, a ping 50 seconds after the last flush only saves,
    // and one after 60 seconds sends.
    if (now - lastFlush < flushInterval) return productAnalytics().keep();
    lastFlush = now;
    productAnalytics().flush();
}

// Adds the campaign that has brought the player, as both services know it.
static void addAttribution(AnalyticsEvent& event) {
    const Attribution& known = World::current().part<Attribution>();
    auto add = [&event](const char* name, const auto& value) {
        // A detail that is not known is left out, not sent as an empty value.
        if (value) event.addIfMissing(name, *value);
    };
    if (const auto& install = known.install) {
        add("ADJUST_MP_TRACKER_NAME", install->trackerName), add("ADJUST_MP_NETWORK", install->network);
        add("ADJUST_MP_CAMPAIGN", install->campaign), add("ADJUST_MP_ADGROUP", install->adgroup);
        add("ADJUST_MP_CREATIVE", install->creative), add("ADJUST_MP_ADID", install->adid);
        // Type and currency mean nothing without an amount, so a missing cost or one of 0 leaves
        // out all three.
        if (install->costAmount && *install->costAmount > 0) {
            add("ADJUST_MP_COST_AMOUNT", install->costAmount);
            add("ADJUST_MP_COST_TYPE", install->costType), add("ADJUST_MP_COST_CURRENCY", install->costCurrency);
        }
    }
    const auto* handler = AppsFlyerConversionDataHandler::instance();
    // Leaving here also skips the attribution ids at the end: they are only added when there is
    // conversion data.
    if (!handler || !handler->conversionDataDictionary) return;
    // The first entry names std::pair to fix the type of the list; the others can then be bare
    // braces.
    for (auto& [key, parameter] : {std::pair("campaign", "APPS_FLYER_MP_CAMPAIGN"),
                                   {"campaign_id", "APPS_FLYER_MP_CAMPAIGN_ID"},
                                   {"adgroup_id", "APPS_FLYER_MP_ADGROUP"},
                                   {"af_status", "APPS_FLYER_MP_STATUS"},
                                   {"af_message", "APPS_FLYER_MP_MESSAGE"},
                                   {"is_first_launch", "APPS_FLYER_MP_IS_FIRST_LAUNCH"},
                                   {"af_channel", "APPS_FLYER_MP_CHANNEL"}})
        event.addIfMissing(parameter, (*handler->conversionDataDictionary)[key]);
    // Costs are sent as whole numbers, and one that reads as 0 is left out.
    for (auto& [key, parameter] : {std::pair("af_cpi", "APPS_FLYER_MP_CPI"),
                                   {"costs_cents_USD", "APPS_FLYER_MP_COSTS_CENTS_USD"},
                                   {"orig_cost", "APPS_FLYER_MP_ORIG_COST"}})
        if (const auto cost = (*handler->conversionDataDictionary)[key].asInt())
            event.addIfMissing(parameter, int(cost));
    if (known.campaignsId.empty()) return;
    event.addIfMissing("APPS_FLYER_MP_ATTRIBUTION_ID", known.campaignsId);
    event.addIfMissing("APPS_FLYER__MP_AF_ID", known.campaignsId);
}

void MixPanelAnalyticsProvider::postEvent(GeneralAnalyticsEvent& thisEvent) {
    if (!productAnalytics().isEnabled) return;
    thisEvent.addIfMissing(Told::MP_DISTINCTID, productAnalytics().distinctId());
    // The time when the event happened, not when it is posted: it may have waited until the
    // provider was ready.
    thisEvent.addIfMissing(Told::MP_TIME, toSeconds(thisEvent.eventTime.time_since_epoch()));
    addAttribution(thisEvent);
    productAnalytics().track(thisEvent.eventName, thisEvent.parameters.toJson());
}

void MixPanelAnalyticsProvider::sendUserProfile(AnalyticsParameters& details) {
    if (!productAnalytics().isEnabled) return;
    // Set just before sending and over any earlier value, so the profile goes to the id that is
    // valid now.
    details[Told::MP_DISTINCTID] = productAnalytics().distinctId();
    AnalyticsProvider::sendUserProfile(details);
}

bool MixPanelAnalyticsProvider::updateUserProfile(const User& user, const AnalyticsParameters& details) {
    // False tells the caller that nothing was recorded.
    if (!productAnalytics().isEnabled || !isReadyForEvents()) return false;
    productAnalytics().set("$name", user.username);
    for (auto& [property, value] : details) productAnalytics().set(property, value.toJson());
    // The flag makes this count once in the life of the provider, however often the profile
    // changes. It is only set after the test above, so a refused update does not use up the login.
    if (!std::exchange(hasIncrementedUserLogin, true)) productAnalytics().increment("TOTAL_LOGINS", 1);
    return true;
}

void MixPanelAnalyticsProvider::trackPeoplePropertiesForPurchases(float price) {
    if (!productAnalytics().isEnabled) return;
    const double amount = toCulturalInvariantDouble(price);
    const LocalDate today = TimeUtil::instantToSystemDateTime(TimeUtil::now()).date;
    // Ten characters and the closing zero fit, with room to spare.
    char date[16];  // 12/31/2026
    std::snprintf(date, sizeof date, "%02u/%02u/%04d", unsigned(today.month()), unsigned(today.day()),
                  int(today.year()));
    // A price of 5 gives a charge of 5, adds 5 to the revenue and 1 to the number of purchases.
    // The date is sent each time, but `setOnce` lets the first one stand.
    productAnalytics().trackCharge(amount);
    productAnalytics().setOnce("First Purchase", date);
    productAnalytics().increment("Lifetime Revenue", amount);
    productAnalytics().increment("Lifetime Purchases", 1);
    // A purchase does not wait for the next ping that flushes. `lastFlush` stays as it is, so the
    // usual rhythm goes on.
    productAnalytics().flush();
}

void MixPanelAnalyticsProvider::setPeopleProperty(const std::string& property, const std::string& value) {
    productAnalytics().set(property, value);
}

void MixPanelAnalyticsProvider::flush() {
    if (productAnalytics().isEnabled) productAnalytics().flush();
}

void MixPanelAnalyticsProvider::cleanup() {
    // The base class goes first, so that the flush also takes along what it may still record.
    AnalyticsProvider::cleanup();
    flush();
}

}
