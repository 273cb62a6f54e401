/*
 * Asks a campaign service where the player came from, reports to it what the player reaches, and
 * takes in conversion data and links. start() sends the question and tick() repeats it until a 200
 * answer arrives, which goes to the listeners of onStarted. Which services have answered is kept
 * by name in the world's Run, while tracked events go through the object's own outbox.
 */
#include "analytics/Attribution.h"

#include "analytics/Collector.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Guid.h"
#include "core/time/TimeUtil.h"
#include "engine/net/Network.h"
#include "engine/world/World.h"
#include "menu/DeepLinkingServiceApi.h"

namespace Game {

static const ComponentClass<AppsFlyerConversionDataHandler> conversionDataClass("Game.AppsFlyerConversionDataHandler");

// Counted from sending. If a request sent at 0 s fails at 2 s, tick() asks again at 30 s; if it
// fails only at 40 s, the next tick() asks at once.
static constexpr Duration askAgain = std::chrono::seconds(30);

namespace {
// Belongs to the process, because a soft restart does not count as a new start of the game, and its link has already
// been followed.
struct Run {
    std::string id = newGuid();
    std::set<std::string> answered;  // services that have answered
};
}

// The parameters have been moved from by the time outbox is built, so it reads the members, which
// must stay declared before it.
AttributionService::AttributionService(std::string name, std::string key)
    : name(std::move(name)), key(std::move(key)), outbox(this->name, this->key) {}

void AttributionService::start() {
    World& world = World::current();
    auto& run = world.part<Run>();
    if (isAsking || run.answered.contains(name)) return;
    isAsking = true;
    nextAsk = TimeUtil::now() + askAgain;
    world.part<Network>()
        .send(collectorRequest(name + "/start", key, writeJson(Json::object({{"run", run.id}}))))
        .then(this,
              [this](const HttpResponse& answer) {
                  // Cleared for a failed answer too, otherwise start() would return early from
                  // then on.
                  isAsking = false;
                  if (answer.status != 200) return;
                  // Entered before onStarted, so a listener that calls start() sends no second
                  // question.
                  World::current().part<Run>().answered.insert(name);
                  onStarted(readJson(answer.body));
              })
        .ifPossible();
}

void AttributionService::track(const std::string& event, Json values) {
    outbox.tell("track", customerId, event, std::move(values));
}

void AttributionService::tick() {
    if (TimeUtil::now() >= nextAsk) start();
    outbox.tick();
}

// --- what it finds out

void followAttributedLink(const std::string& link) {
    if (auto* links = serviceIfAny<DeepLinkingServiceApi>()) links->setDeepLinkDescriptionFromString(link);
}

void AppsFlyerConversionDataHandler::onConversionDataSuccess(const std::string& conversionData) {
    LOG_INFO("AppsFlyerAnalyticsProvider.onConversionDataSuccess " + conversionData);
    conversionDataDictionary = readJson(conversionData);
}
void AppsFlyerConversionDataHandler::onConversionDataFail(const std::string& error) {
    LOG_ERROR("AppsFlyerAnalyticsProvider.onConversionDataFail " + error);
}
void AppsFlyerConversionDataHandler::onAppOpenAttribution(const std::string& attributionData) {
    LOG_INFO("AppsFlyerAnalyticsProvider.onAppOpenAttribution " + attributionData);
    // If readJson throws, the earlier dictionary stays and no link is followed.
    attributionDataDictionary = readJson(attributionData);
    if (const std::string link = (*attributionDataDictionary)["link"].asText(); !link.empty())
        followAttributedLink(link);
}
void AppsFlyerConversionDataHandler::onAppOpenAttributionFailure(const std::string& error) {
    LOG_ERROR("AppsFlyerAnalyticsProvider.onAppOpenAttributionFailure " + error);
}

}
