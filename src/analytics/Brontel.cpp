/*
 * Sends telemetry events to the collector, either through an outbox or at once with a callback for
 * the answer, and turns logins and chosen game events into such telemetry. The provider's methods
 * share the one Brontel of the current world: initialize() runs Setup and then Start, a login
 * supplies the user id, the periodic ping drives the outbox, and cleanup() stops it. Events are
 * accepted only between Start and Stop.
 */
#include "analytics/Brontel.h"

#include "account/FacebookServiceApi.h"
#include "analytics/AnalyticsConstants.h"
#include "analytics/BrontelEvents.h"
#include "analytics/Collector.h"
#include "core/Log.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/net/Network.h"
#include "engine/random/Random.h"
#include "engine/text/Digest.h"
#include "engine/text/PlainText.h"
#include "models/User.h"

namespace Game {

void Brontel::Logger::Error(const std::string& text) { LOG_ERROR("Brontel: " + text); }
void Brontel::Logger::Warning(const std::string& text) { LOG_WARNING("Brontel: " + text); }

// Has to run before Start, which stays without effect on Queue as long as there is no outbox.
void Brontel::Setup(EnvironmentProperties properties) {
    environment = std::move(properties);
    outbox = std::make_unique<Outbox>("telemetry", environment.apiKey, environment.hmacKey);
}

void Brontel::Start() {
    isStarted = outbox != nullptr;
    // Records from the bus take the same way as direct calls, so they are dropped too while
    // isStarted is false. The payload becomes text here because Queue takes JSON text.
    records = hear<TelemetryRecordEvent>(this, [this](const TelemetryRecordEvent& event) {
        if (event.eventName.empty()) return Logger::Error("The event type is null or empty!");
        if (event.payload.size() == 0) return Logger::Error("The event contents are null or empty!");
        Queue(event.eventName, writeJson(event.payload));
    });
}

void Brontel::Stop() {
    flush();
    isStarted = false;
    // The bus may already be gone when the game shuts down. The outbox is kept, so Start can
    // follow again without another Setup.
    if (EventBusRef::instance()) eventBus().Unsubscribe(records);
}

// isStarted implies that there is an outbox, so this one check also guards the pointer. The event
// gets the UserId of this moment, which is empty before a login.
bool Brontel::Queue(const std::string& eventType, const std::string& json) {
    if (!isStarted) return false;
    outbox->tell("track", UserId, eventType, readJson(json));
    return true;
}

// Goes past the outbox and sends a batch of one record. Without a start or a user id the callback
// runs before this method returns. Otherwise the answer decides: 404 / 100 is 4 and gives
// InvalidRequest, 503 gives FailedToTransmit, and a 200 whose body is not JSON gives
// FailedToParseResponseFromServer.
void Brontel::TransmitWithResponse(const std::string& eventType, const std::string& json,
                                   std::function<void(const TransmitResponse&)> callback) {
    using enum TransmitResponseError;
    if (!isStarted) return callback({InvalidRequest, {}});
    if (UserId.empty()) return callback({FailedToTransmitPendingUserId, {}});
    const Json record = Json::list({Outbox::record("track", UserId, eventType, readJson(json))});
    HttpRequest request = collectorRequest("telemetry/now", environment.apiKey, writeJson(record));
    // Signs the finished body, so nothing may change the body after this line.
    request.headers.add("Collect-Signature", hmacSha256(environment.hmacKey, request.body));
    World::current()
        .part<Network>()
        .send(std::move(request))
        .then(this,
              [callback](const HttpResponse& answer) {
                  if (answer.status != 200)
                      return callback({answer.status / 100 == 4 ? InvalidRequest : FailedToTransmit, {}});
                  try {
                      callback({None, readJson(answer.body)});
                  } catch (const JsonError&) {
                      callback({FailedToParseResponseFromServer, {}});
                  }
              })
        .ifPossible();
}

// With 25, a draw of 0.2 gives 20 and passes, while 0.25 gives 25 and does not. With 0 nothing
// passes.
bool Brontel::ShouldQueue(unsigned queuePercentage) {
    return World::current().part<Random>().unit() * 100 < float(queuePercentage);
}

void Brontel::tick() {
    if (isStarted) outbox->tick();
}
// Needs only an outbox, not a start, so what was queued earlier can still be flushed after Stop.
void Brontel::flush() {
    if (outbox) outbox->flush();
}

// --- what it hears of the game

namespace Happened = AnalyticsConstants::Event;
namespace Telemetry = Tarnwick::BrontelEvents;

static Brontel& telemetry() { return World::current().part<Brontel>(); }

void BrontelAnalyticsProvider::initialize(const GameData&) {
    const auto& keys = World::current().part<CollectorKeys>().production;
    telemetry().Setup({keys.apiKey, keys.hmacKey});
    telemetry().Start();
}

// Without the service, a login or a user, and also when the service throws, the id is empty. The
// login goes on, and the field stays unset because fields ignore empty strings.
static std::string networkId() try {
    auto* network = serviceIfAny<FacebookServiceApi>();
    const auto user = network && network->isLoggedIn() ? network->getLoggedInUser() : std::nullopt;
    return user ? user->userId : "";
} catch (const std::exception&) {
    return "";
}

void BrontelAnalyticsProvider::handleUserLogin(const User& user) {
    telemetry().UserId = user.id;
    telemetry().SessionId = user.activeSessionId;
    auto client = std::make_shared<Telemetry::ClientInit>();
    client->PushToken = World::current().part<CollectorKeys>().pushSender;
    client->FacebookId = networkId();
    client->DisplayName = user.username;
    Telemetry::TelemetryEvent::Queue(client);
    readyForEvents();
}

void BrontelAnalyticsProvider::postEvent(GeneralAnalyticsEvent& thisEvent) {
    // T comes from the field, so a parameter counts only if the event can give it in that type. A
    // missing one leaves the field unset.
    auto take = [&thisEvent]<class T>(Telemetry::Field<T>& field, const char* parameter) {
        if (auto value = thisEvent.getValue<T>(parameter)) field = *value;
    };
    const std::string& name = thisEvent.eventName;
    if (name == Happened::FTUE_COMPLETE) Telemetry::TelemetryEvent::Queue(std::make_shared<Telemetry::Tutorial>());
    if (name == Happened::FIRST_FACEBOOK_LOGIN) {
        auto event = std::make_shared<Telemetry::FacebookLogin>();
        take(event->Placement, "WHERE");
        Telemetry::TelemetryEvent::Queue(event);
    }
    if (name == Happened::INVITE_FLOW) {
        auto event = std::make_shared<Telemetry::InviteFriend>();
        take(event->Channel, "SEND_PLATFORM");
        Telemetry::TelemetryEvent::Queue(event);
    }
    if (name == Happened::GIFT_INTERACTION) {
        auto event = std::make_shared<Telemetry::GiftInteraction>();
        take(event->Action, "ACTION"), take(event->GiftType, "gift-type");
        take(event->GiftAmount, "gift-amount"), take(event->FriendsCount, "friends-count");
        Telemetry::TelemetryEvent::Queue(event);
    }
}

void BrontelAnalyticsProvider::handlePeriodicPingEvent() {
    AnalyticsProvider::handlePeriodicPingEvent();
    telemetry().tick();
}
void BrontelAnalyticsProvider::flush() { telemetry().flush(); }
void BrontelAnalyticsProvider::cleanup() {
    AnalyticsProvider::cleanup();
    telemetry().Stop();
}

std::string BrontelAnalyticsProvider::getTimeZone() {
    // The offset is the one valid now, so it follows daylight saving time.
    const std::time_t now = Instant::clock::to_time_t(TimeUtil::systemNow());
    std::tm local{};
    localtime_r(&now, &local);
    const long minutes = std::abs(local.tm_gmtoff) / 60;
    return formatted("GMT%c%02ld:%02ld", local.tm_gmtoff < 0 ? '-' : '+', minutes / 60, minutes % 60);
}

}
