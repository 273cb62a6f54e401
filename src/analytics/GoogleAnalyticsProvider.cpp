/*
 * Sends events, purchases and player properties to the device's analytics through
 * PlatformAnalytics, a part of the world that holds the outbox and the on/off flag. Collection
 * stays off until initialize has seen both the availability check and the player's saved choice.
 * Events then get a cleaned name and a limited set of parameters, picked by rank. Because the flag
 * lives in the world, the settings switch and the provider's methods work on the same state.
 */
#include "analytics/GoogleAnalyticsProvider.h"

#include "analytics/AnalyticsConstants.h"
#include "analytics/AnalyticsUtils.h"
#include "analytics/Collector.h"
#include "analytics/Outbox.h"
#include "core/Log.h"
#include "core/text/NumberExtensions.h"
#include "engine/describe/Enumeration.h"
#include "engine/files/Preferences.h"
#include "engine/net/Network.h"
#include "models/User.h"

namespace Game {

static const ComponentClass<FirebaseInitializerManager> firebaseInitializerClass("Game.FirebaseInitializerManager");

Promise<DependencyStatus> FirebaseInitializerManager::initFirebase() {
    using enum DependencyStatus;
    // Later callers share the first promise, even while its request is still under way.
    if (internalInitPromise) return *internalInitPromise;
    // Stored before the request goes out, so a second call in the meantime does not send another
    // one.
    internalInitPromise.emplace("analytics of the device");
    HttpRequest question{.url = collectorAddress(), .timeout = std::chrono::seconds(10)};
    world()
        .part<Network>()
        .send(std::move(question))
        .then(this, [](const HttpResponse& answer) { return answer.status == 200 ? Available : UnavailableOther; })
        .catchError(this, [](const Failure&) { return UnavailableOther; })
        .then(this, [this](DependencyStatus status) { internalInitPromise->resolve(status); });
    return *internalInitPromise;
}

// --- the service

namespace Happened = AnalyticsConstants::Event;

namespace {

// The client of the analytics that comes with the device. Names may only have letters, digits and "_", and there are
// limits to how much it takes. A part of the world.
class PlatformAnalytics {
public:
    void setCollectionEnabled(bool isOn) { isEnabled = isOn; }
    bool isCollectionEnabled() const { return isEnabled; }
    void setUserId(const std::string& id) { userId = id; }
    void setUserProperty(const std::string& name, const std::string& value) {
        // Each entry carries the user id held at this moment, so setUserId has to come first.
        if (isEnabled) outbox.tell("set", userId, name, value);
    }
    void logEvent(const std::string& name, Json::Object parameters = {}) {
        if (isEnabled) outbox.tell("track", userId, name, std::move(parameters));
    }
    void tick() { outbox.tick(); }
    void flush() { outbox.flush(); }

private:
    Outbox outbox{"platform", World::current().part<CollectorKeys>().storeId};
    std::string userId;  // until it is known, the device's id is used
    bool isEnabled = false;
};
PlatformAnalytics& platformAnalytics() { return World::current().part<PlatformAnalytics>(); }

constexpr std::size_t mostParameters = 25, mostProperties = 20, longestValue = 100;  // letters

// What is sent first if not everything can be sent. Names that are not listed come last, in their own order.
struct Priorities {
    // The position is the rank: names in the first set are chosen first.
    std::vector<std::set<std::string_view>> levels;
    // These names are left out even when there is room for them.
    std::set<std::string_view> never;
};

namespace EventRanks {
using namespace AnalyticsConstants::Parameter;
// Three levels, so unlisted names get rank 3. The device name stands in the second part and is
// thus kept out of events.
const Priorities ranks{{{REWARD_AMOUNT, REWARD_ITEM, REWARD_TYPE, TIME, CURRENCY, PRICE, BAG_TYPE, WHAT, ACTION,
                         ITEM_TYPE, ITEM_ID, STEP, REVENUE},
                        {SOURCE, STAGE_NUMBER, TRANSACTION_ID, LOCAL_CURRENCY, LOCAL_PRICE},
                        {LOCATION_OPENED, MESSAGE, ERROR_CODE, TYPE}},
                       {PLAYER_DEVICE_NAME}};
}
namespace UserRanks {
using namespace AnalyticsConstants;
// Two levels and nothing forbidden: any other property may fill the places that are left.
const Priorities ranks{{{Parameter::UID, Parameter::PLATFORM, UserValue::FRIEND_COUNT, UserValue::DIVISION_CURRENT,
                         UserValue::TOTAL_TROPHIES, UserValue::WALLET_PC, UserValue::WALLET_VC},
                        {UserValue::H2H_CHALLENGE_ENTERED, UserValue::TOTAL_H2H_LOSSES, UserValue::TOTAL_H2H_WINS}},
                       {}};
}

// Goes through all parameters once for each level and stops as soon as enough are chosen. With a
// limit of 25, ten names of the first level, five of the second and thirty unlisted ones, the
// result holds the fifteen listed names and the first ten unlisted.
Json::Object selectByRank(const AnalyticsParameters& all, const Priorities& ranks, std::size_t most) {
    const std::size_t unranked = ranks.levels.size();
    // Gives the first level that contains the name, or the number of levels if none does.
    auto levelOf = [&](std::string_view name) {
        std::size_t level = 0;
        while (level < unranked && !ranks.levels[level].contains(name)) ++level;
        return level;
    };
    Json::Object selected;
    // The bound is inclusive, because the extra round collects the unlisted names.
    for (std::size_t level = 0; level <= unranked; ++level)
        for (auto& [name, value] : all) {
            // Tested before each insertion, so the limit is never exceeded.
            if (selected.size() == most) return selected;
            if (!ranks.never.contains(name) && levelOf(name) == level) selected[name] = value.asText();
        }
    return selected;
}

std::string truncateString(const std::string& value, std::size_t maxLength) {
    // The length counts bytes of UTF-8. If a two-byte character fills positions 99 and 100 and the
    // limit is 100, the end moves back to 99 and the whole character is dropped. A value within
    // the limit stays as it is.
    std::size_t end = std::min(maxLength, value.size());
    while (end > 0 && end < value.size() && (value[end] & 0xC0) == 0x80) --end;  // does not cut a character in two
    return value.substr(0, end);
}

}

static const std::string choiceKey = "common.analyticsSetting";

void GoogleAnalyticsProvider::setGoogleAnalyticsEnabled(bool isOn) {
    auto& preferences = World::current().part<Preferences>();
    // Saved as a number that initialize reads at the next start; the call below makes the choice
    // count in this session too.
    preferences.set(choiceKey, isOn ? 1 : 0);
    preferences.save();
    platformAnalytics().setCollectionEnabled(isOn);
}
bool GoogleAnalyticsProvider::isGoogleAnalyticsEnabled() { return platformAnalytics().isCollectionEnabled(); }

// The flag belongs to the world and not to this object, so a new provider has to put it back to
// off.
GoogleAnalyticsProvider::GoogleAnalyticsProvider() { platformAnalytics().setCollectionEnabled(false); }

// If it is switched off, the provider still gets ready and then drops the events, so that they do not pile up.
void GoogleAnalyticsProvider::initialize(const GameData& globalGameData) {
    // Off again while the check runs, since an earlier initialize or the settings switch may have
    // left it on.
    platformAnalytics().setCollectionEnabled(false);
    const auto& config = globalGameData->analyticsClientConfig;
    auto* dependencies = FirebaseInitializerManager::instance();
    // A missing manager is treated like a provider that the configuration has disabled.
    if ((config && config->googleAnalyticsDisabled) || !dependencies) {
        LOG_INFO("GoogleAnalyticsProvider: Disabled. in config");
        return readyForEvents();
    }
    dependencies->initFirebase()
        .then(this,
              [this](DependencyStatus status) {
                  const bool isAvailable = status == DependencyStatus::Available;
                  if (!isAvailable) LOG_ERROR("GoogleAnalyticsProvider: " + std::string(enumText(status)));
                  // Read only when the check has answered, so a choice made in the meantime still
                  // counts. A player who never chose counts as having said yes.
                  const bool isWanted = World::current().part<Preferences>().number(choiceKey, 1) == 1;
                  platformAnalytics().setCollectionEnabled(isAvailable && isWanted);
                  // Has to follow the flag: events that waited until now would otherwise meet a
                  // disabled provider and be lost.
                  readyForEvents();
              })
        .catchError(this, [](const Failure& failure) { LOG_ERROR("GoogleAnalyticsProvider: " + failure.message()); });
}

void GoogleAnalyticsProvider::handleUserLogin(const User&) {
    if (isGoogleAnalyticsEnabled()) platformAnalytics().logEvent("login");
}

void GoogleAnalyticsProvider::postEvent(GeneralAnalyticsEvent& thisEvent) {
    if (!isGoogleAnalyticsEnabled()) return;
    const std::string name = thisEvent.eventName == Happened::AD_IMPRESSION_REVENUE
                                 ? "ad_impression"
                                 : sanitizeEventName(thisEvent.eventName);
    platformAnalytics().logEvent(name, selectEventParameters(thisEvent.parameters));
}

void GoogleAnalyticsProvider::postEvent(AdAnalyticsEvent& thisEvent) {
    // Needs no check of its own, because logEvent drops the event while collection is off.
    platformAnalytics().logEvent(thisEvent.eventName);
}

void GoogleAnalyticsProvider::postEvent(SpendAnalyticsEvent& thisEvent) {
    const auto revenue = readRevenue(thisEvent, isGoogleAnalyticsEnabled(), Happened::FIREBASE_TRACKING_FAILURE);
    if (!revenue) return;
    // The same text goes into both reports below, so their amounts agree.
    const std::string value = toCulturalInvariantString(thisEvent.spendValue);
    AnalyticsUtils::sendPurchaseFlowEvent(
        Happened::FIREBASE_REVENUE,
        {{"CURRENCY", revenue->currency}, {"TRANSACTION_ID", revenue->transactionId}, {"REVENUE", value}});
    platformAnalytics().logEvent(
        "purchase", {{"transaction_id", revenue->transactionId}, {"currency", revenue->currency}, {"value", value}});
}

bool GoogleAnalyticsProvider::updateUserProfile(const User& user, const AnalyticsParameters& details) {
    // False tells the caller that the profile has not been passed on.
    if (!isGoogleAnalyticsEnabled()) return false;  // told once the player switches it on
    // Comes before the properties, because each of them is sent under the id that is set at that
    // time.
    platformAnalytics().setUserId(user.id);
    for (auto& [name, value] : selectUserProperties(details)) platformAnalytics().setUserProperty(name, value.asText());
    return true;
}

void GoogleAnalyticsProvider::flush() { platformAnalytics().flush(); }
void GoogleAnalyticsProvider::handlePeriodicPingEvent() {
    AnalyticsProvider::handlePeriodicPingEvent();
    platformAnalytics().tick();
}

// Turns each run of other characters into a single "_": "shot: 5%!" becomes "shot_5_". An
// underscore in the input is kept and does not join a run, so "a_ b" becomes "a__b".
std::string GoogleAnalyticsProvider::sanitizeEventName(const std::string& input) {
    std::string name;
    bool wasOther = false;
    for (const char letter : input) {
        // The cast is needed because isalnum is undefined for negative values, which a plain char
        // can have outside ASCII.
        const bool isOther = !std::isalnum(static_cast<unsigned char>(letter)) && letter != '_';
        if (!isOther || !wasOther) name += isOther ? '_' : letter;
        wasOther = isOther;
    }
    return name;
}

Json::Object GoogleAnalyticsProvider::selectEventParameters(const AnalyticsParameters& all) {
    Json::Object selected = selectByRank(all, EventRanks::ranks, mostParameters);
    // Shortened after the choice, so only values that are really sent are cut.
    for (auto& [name, value] : selected) value = truncateString(value.asText(), longestValue);
    return selected;
}
Json::Object GoogleAnalyticsProvider::selectUserProperties(const AnalyticsParameters& all) {
    return selectByRank(all, UserRanks::ranks, mostProperties);
}

}
