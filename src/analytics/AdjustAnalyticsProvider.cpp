/*
 * Passes installs, chosen game events and revenue to a collector. The collector's answer at the
 * start fills in the attribution and may contain a link to follow. Events and ticks count only
 * after initialize has set isEnabled.
 */
#include "analytics/AdjustAnalyticsProvider.h"

#include "analytics/AnalyticsConstants.h"
#include "analytics/AppsFlyerConversionDataHandler.h"
#include "analytics/Attribution.h"
#include "analytics/Collector.h"
#include "analytics/CollectorKeys.h"
#include "analytics/InstallEvents.h"
#include "analytics/Revenue.h"
#include "core/Log.h"
#include "engine/device/Device.h"

namespace Game {

namespace Happened = AnalyticsConstants::Event;

AdjustAnalyticsProvider::AdjustAnalyticsProvider()
    : installs("installs", World::current().part<CollectorKeys>().installs) {
    installs.onStarted.subscribe(this, [](const Json& answer) {
        // Replaces an earlier attribution, and known refers to the stored copy.
        auto& known = World::current().part<Attribution>().install.emplace(fromJson<Attribution::Install>(answer));
        LOG_INFO(known.campaign
                     ? "Attribution: device " + known.adid.value_or("") + ", " + known.clickLabel.value_or("")
                     : "Attribution is null.");
        if (const std::string link = answer["link"].asText(); !link.empty()) followAttributedLink(link);
    });
}

void AdjustAnalyticsProvider::initialize(const GameData&) {
    LOG_INFO("AdjustAnalyticsProvider: initializing");
    // Set before readyForEvents, because postEvent drops whatever comes while it is false.
    isEnabled = true;
    installs.start();
    readyForEvents();
}

void AdjustAnalyticsProvider::handlePeriodicPingEvent() {
    AnalyticsProvider::handlePeriodicPingEvent();
    if (isEnabled) installs.tick();
}

void AdjustAnalyticsProvider::postEvent(GeneralAnalyticsEvent& thisEvent) {
    const AdjustEventType type = adjustEventTypeOf(thisEvent.eventName);
    // Event names without a type of their own are skipped.
    if (isEnabled && type != AdjustEventType::unknown) installs.track(adjustTokenOf(type));
}

void AdjustAnalyticsProvider::postEvent(SpendAnalyticsEvent& thisEvent) {
    const auto revenue = readRevenue(thisEvent, isEnabled, Happened::ADJUST_TRACKING_FAILURE);
    if (!revenue) return;
    // Rounded once, so that the collector and tellRevenue get the same amount.
    const double amount = roundedRevenue(thisEvent.spendValue);
    installs.track(adjustTokenOf(AdjustEventType::revenue), Json::object({{"revenue", amount},
                                                                          {"currency", revenue->currency},
                                                                          {"transactionId", revenue->transactionId}}));
    tellRevenue(thisEvent, *revenue, amount, Happened::ADJUST_TRACK, Happened::ADJUST_REVENUE);
}

// Only builds the address, from the app's key and the device's identifier; sending the request is
// left to the caller.
std::string AdjustAnalyticsProvider::adjustForgetMeUrls() {
    return collectorAddress() + "forget_device?app_token=" + World::current().part<CollectorKeys>().installs +
           "&adid=" + Device::current().identifier();
}

}
