/*
 * Passes the game's events on to two services, one for installs and one for campaigns, each
 * through an AttributionService of its own. General events are translated into a token or name of
 * the service, and those without a translation are dropped. Purchases go through readRevenue, are
 * tracked, and are then handed to tellRevenue. The answer to each service's start fills the
 * world's Attribution part. The two differ in when they start: installs in initialize, campaigns
 * only at login.
 */
#include "analytics/CampaignProviders.h"

#include "analytics/AnalyticsConstants.h"
#include "analytics/Collector.h"
#include "analytics/InstallEvents.h"
#include "core/CrashManager.h"
#include "core/Log.h"
#include "core/text/NumberExtensions.h"
#include "engine/device/Device.h"
#include "models/User.h"

namespace Game {

namespace Happened = AnalyticsConstants::Event;

// --- the service for installs

AdjustAnalyticsProvider::AdjustAnalyticsProvider()
    : installs("installs", World::current().part<CollectorKeys>().installs) {
    // Subscribed in the constructor, so the listener is in place before initialize calls start.
    installs.onStarted.subscribe(this, [](const Json& answer) {
        auto& known = World::current().part<Attribution>().install.emplace(fromJson<Attribution::Install>(answer));
        // The campaign alone decides which message is logged; a missing adid or clickLabel just
        // leaves a gap in the text.
        LOG_INFO(known.campaign
                     ? "Attribution: device " + known.adid.value_or("") + ", " + known.clickLabel.value_or("")
                     : "Attribution is null.");
        if (const std::string link = answer["link"].asText(); !link.empty()) followAttributedLink(link);
    });
}

void AdjustAnalyticsProvider::initialize(const GameData&) {
    LOG_INFO("AdjustAnalyticsProvider: initializing");
    isEnabled = true;
    installs.start();
    // No login is needed here, so events are accepted from start-up on.
    readyForEvents();
}

void AdjustAnalyticsProvider::handlePeriodicPingEvent() {
    AnalyticsProvider::handlePeriodicPingEvent();
    if (isEnabled) installs.tick();
}

void AdjustAnalyticsProvider::postEvent(GeneralAnalyticsEvent& thisEvent) {
    // An event name without a counterpart comes back as unknown and is dropped below.
    const AdjustEventType type = adjustEventTypeOf(thisEvent.eventName);
    if (isEnabled && type != AdjustEventType::unknown) installs.track(adjustTokenOf(type));
}

void AdjustAnalyticsProvider::postEvent(SpendAnalyticsEvent& thisEvent) {
    // An empty result ends the method, so a purchase that cannot be read is neither tracked nor
    // passed to tellRevenue.
    const auto revenue = readRevenue(thisEvent, isEnabled, Happened::ADJUST_TRACKING_FAILURE);
    if (!revenue) return;
    // One rounded amount serves both reports, so the service and tellRevenue get the same number.
    const double amount = roundedRevenue(thisEvent.spendValue);
    installs.track(adjustTokenOf(AdjustEventType::revenue), Json::object({{"revenue", amount},
                                                                          {"currency", revenue->currency},
                                                                          {"transactionId", revenue->transactionId}}));
    tellRevenue(thisEvent, *revenue, amount, Happened::ADJUST_TRACK, Happened::ADJUST_REVENUE);
}

std::string AdjustAnalyticsProvider::adjustForgetMeUrls() {
    // The collector's address already ends in a slash, so the path follows directly. The adid here
    // is the device's own identifier, not the one kept in Attribution.
    return collectorAddress() + "forget_device?app_token=" + World::current().part<CollectorKeys>().installs +
           "&adid=" + Device::current().identifier();
}

// --- the service for campaigns

static const std::map<std::string_view, const char*> campaignEvents{
    {Happened::LOGIN, "af_login"},
    {Happened::FTUE_COMPLETE, "af_tutorial_completion"},
    {Happened::APPS_FLYER_SESSION_DURATION, "session_duration_4500"},
    {Happened::PURCHASE_IAP_ITEM, "revenue"},
    {Happened::AD_IMPRESSION_REVENUE, "af_ad_view"},
    {Happened::APPS_FLYER_REVENUE_BELOW_THRESHOLD, "revenue_up_to_5_dollars"},
    {Happened::APPS_FLYER_REVENUE_ABOVE_THRESHOLD, "revenue_above_5_dollars"}};

AppsFlyerAnalyticsProvider::AppsFlyerAnalyticsProvider()
    : campaigns("campaigns", World::current().part<CollectorKeys>().campaigns) {
    campaigns.onStarted.subscribe(this, [](const Json& answer) {
        // Kept before the handler is looked up, so the id is known even if nobody takes the
        // conversion data.
        World::current().part<Attribution>().campaignsId = answer["id"].asText();
        auto* handler = AppsFlyerConversionDataHandler::instance();
        // initialize has checked for the handler too, but the answer arrives later, so it must be
        // checked again.
        if (!handler) return;
        // The handler takes JSON as text, so the parsed parts are written out again.
        handler->onConversionDataSuccess(writeJson(answer["conversion"]));
        // An answer without a link causes no onAppOpenAttribution call at all.
        if (const Json& link = answer["link"]; !link.isNull())
            handler->onAppOpenAttribution(writeJson(Json::object({{"link", link}})));
    });
}

void AppsFlyerAnalyticsProvider::initialize(const GameData& globalGameData) try {
    const auto& config = globalGameData->analyticsClientConfig;
    // Without a client configuration the provider counts as switched on.
    isEnabled = !config || !config->appsFlyerDisabled;
    if (!isEnabled) return LOG_INFO("AppsFlyerAnalyticsProvider: Disabled.");
    // The catch below takes this throw as well, so a missing handler switches the provider off
    // instead of stopping start-up.
    if (!AppsFlyerConversionDataHandler::instance()) throw std::runtime_error("nobody takes the conversion data");
} catch (const std::exception& exception) {
    CrashManager::leaveBreadcrumb("AppsFlyerAnalyticsProvider - initialize exception '" +
                                  std::string(exception.what()) + "'");
    // The flag may already be true when the exception comes, so it has to be taken back.
    isEnabled = false;
}

void AppsFlyerAnalyticsProvider::handleUserLogin(const User& user) {
    readyForEvents();  // also when it is off: events are then dropped and do not pile up
    if (!isEnabled) return;
    // Set before start, so that the service knows the player when it starts.
    campaigns.setCustomerId(user.id);
    campaigns.start();
}

void AppsFlyerAnalyticsProvider::handlePeriodicPingEvent() {
    AnalyticsProvider::handlePeriodicPingEvent();
    // Readiness comes with the login, which keeps tick from running before campaigns.start.
    if (isEnabled && isReadyForEvents()) campaigns.tick();
}

void AppsFlyerAnalyticsProvider::postEvent(GeneralAnalyticsEvent& thisEvent) {
    const auto found = campaignEvents.find(thisEvent.eventName);
    if (!isEnabled || found == campaignEvents.end()) return;
    // Only a new user's login counts as a milestone; a login event without a user is dropped too.
    if (thisEvent.eventName == Happened::LOGIN && !(thisEvent.user && thisEvent.user->isNewUser)) return;
    // Only the name is sent. The parameters appear in the log line alone.
    campaigns.track(found->second);
    LOG_INFO("AppsFlyerAnalyticsProvider: " + std::string(found->second) + " " + parameterText(thisEvent.parameters));
    // An ad impression is therefore tracked twice: as "af_ad_view", and then as "ad_revenue" with
    // its amount.
    if (thisEvent.eventName == Happened::AD_IMPRESSION_REVENUE) sendAdRevenue(thisEvent);
}

void AppsFlyerAnalyticsProvider::sendAdRevenue(const GeneralAnalyticsEvent& film) {
    // The value arrives as text. The test asks whether a number could be read, not how large it
    // is, so 0 is still sent.
    const auto amount = readNumber<double>(film.getValue<std::string>("value").value_or(""));
    if (!amount) return LOG_ERROR("AppsFlyerAnalyticsProvider: a film without a value");
    campaigns.track("ad_revenue", Json::object({{"network", film.getValue<std::string>("providerName").value_or("")},
                                                {"mediation", film.getValue<std::string>("ad_platform").value_or("")},
                                                {"revenue", *amount},
                                                {"currency", film.getValue<std::string>("currency").value_or("")}}));
}

void AppsFlyerAnalyticsProvider::postEvent(SpendAnalyticsEvent& thisEvent) {
    const auto revenue = readRevenue(thisEvent, isEnabled, Happened::APPS_FLYER_TRACKING_FAILURE);
    if (!revenue) return;
    const double amount = roundedRevenue(thisEvent.spendValue);
    // Unlike the service for installs, this one gets the amount as text.
    campaigns.track("af_purchase", Json::object({{"af_currency", revenue->currency},
                                                 {"af_revenue", toCulturalInvariantString(amount)}}));
    tellRevenue(thisEvent, *revenue, amount, Happened::APPS_FLYER_TRACK, Happened::APPS_FLYER_REVENUE);
}

}
