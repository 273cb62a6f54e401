/*
 * Keeps the device in touch with the push service, and signs the player in to it. `giveConsent`
 * fetches a token and publishes it to subscribers; `setExternalUserId` then ties the player to the
 * app. When the game is paused, `startAsking` hooks `takeLines` into the reminders, which asks for
 * news with that token and returns texts to show. `join` runs the first two steps in order after a
 * login and repeats them until they succeed.
 */
#include "analytics/PushService.h"

#include "analytics/Collector.h"
#include "analytics/MixPanelAnalyticsProvider.h"
#include "core/Failures.h"
#include "core/Log.h"
#include "core/events/EventBus.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "engine/describe/Json.h"
#include "engine/device/Device.h"
#include "engine/net/Network.h"
#include "engine/tween/Tween.h"
#include "models/User.h"

namespace Game {

static constexpr Duration askEvery = std::chrono::minutes(1);
static constexpr Seconds triesAgainAfter = 60s;

PushService::PushService(std::string appId)
    : appId(std::move(appId)), tokenChanged([this](auto& tell) {
          // New subscribers hear nothing while there is no token; `giveConsent` tells them later.
          if (!token.empty()) tell({.token = token});
      }) {
    hear<ApplicationPauseEvent>(this, [this](const ApplicationPauseEvent& event) {
        if (event.isPaused()) startAsking();
    });
}

PushService::~PushService() {
    // The hook holds `this`, so it must not outlive the service. When the world itself is ending,
    // its parts are left alone.
    if (auto* world = World::currentOrNone(); world && !world->isEnding())
        world->part<Reminders>().fromOutside = nullptr;
}

Promise<> PushService::giveConsent() {
    return World::current()
        .part<Network>()
        .send(collectorRequest("push", appId, R"({"consent": true})"))
        .then(this, [this](const HttpResponse& answer) {
            if (answer.status != 200) throw std::runtime_error("it gives no token");
            token = readJson(answer.body)["token"].asText();
            tokenChanged.publishState();
        });
}

Promise<bool> PushService::setExternalUserId(const std::string& userId) {
    return World::current()
        .part<Network>()
        .send(collectorRequest("push", appId, writeJson(Json::object({{"player", userId}}))))
        .then(this, [](const HttpResponse& answer) {
            // Status 0 is a failure, 200 gives true and any other answer, such as 403, gives
            // false. `join` tries again in both bad cases.
            if (answer.status == 0) throw std::runtime_error("the push service cannot be reached");
            return answer.status == 200;
        });
}

// --- while the game is in the background

void PushService::startAsking() {
    // Without a token there is no device to ask for, so the hook is not set.
    if (token.empty()) return;
    lines.clear();
    // An empty time lies in the past, so the first call asks at once.
    nextAsk = {};
    isFirstAsk = true, isAsking = false;
    World::current().part<Reminders>().fromOutside = [this] { return takeLines(); };
}

std::vector<std::string> PushService::takeLines() {
    World& world = World::current();
    auto& network = world.part<Network>();
    network.deliver();  // hands over what the network thread has received
    const Instant now = world.clock().utc();
    // Asks at most once a minute and never twice at the same time; other calls only hand over what
    // has arrived.
    if (isAsking || now < nextAsk) return std::exchange(lines, {});
    nextAsk = now + askEvery;
    isAsking = true;
    const Json question = Json::object({{"token", token}, {"isFirst", std::exchange(isFirstAsk, false)}});
    network.send(collectorRequest("push/lines", appId, writeJson(question)))
        .then(this,
              [this](const HttpResponse& answer) {
                  isAsking = false;
                  if (answer.status == 200) read(answer.body);
              })
        .ifPossible();
    // The answer to this question is not here yet; a later call returns its lines. Emptying the
    // list hands out each line once.
    return std::exchange(lines, {});
}

void PushService::read(const std::string& answer) {
    const Json all = readJson(answer);
    // `kind` is also the key of the translation. Entries of other kinds are skipped.
    for (std::size_t i = 0; i < all.size(); ++i)
        for (const char* kind : {"challenge", "friend-online"})
            if (all[i]["kind"] == Json(kind))
                lines.push_back(translate("notification", kind, {{"user", all[i]["from"].asText()}}));
}

// --- joining it

OneSignalAnalyticsProvider::OneSignalAnalyticsProvider() : push(World::current().part<CollectorKeys>().push) {}

void OneSignalAnalyticsProvider::handleUserLogin(const User& user) {
    userId = user.id;
    readyForEvents();  // drops events at once, so that they do not pile up
    join();
}

void OneSignalAnalyticsProvider::join() {
    push.giveConsent()
        .then(this, [this] { return push.setExternalUserId(userId); })
        .then(this,
              [this](bool hasSucceeded) {
                  if (!hasSucceeded) throw std::runtime_error("it does not take the player");
                  MixPanelAnalyticsProvider::setPeopleProperty("$onesignal_user_id", userId);
              })
        .catchError(this, [this](const Failure& failure) {
            LOG_ERROR("The push service: " + failure.message());
            // Starts again from the consent, so each try also fetches the token anew.
            callLater(this, triesAgainAfter, [this] { join(); }).onRealTime();
        });
}

}
