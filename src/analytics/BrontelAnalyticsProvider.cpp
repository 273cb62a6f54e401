/*
 * Translates the game's analytics calls into telemetry events and passes them to the Brontel of
 * the current world. A login sets the user and session ids there and reports the device and
 * player; later, postEvent picks out four events by name and ignores the others. The periodic ping
 * and flush() move the queued events on, and cleanup() ends the client.
 */
#include "analytics/Brontel.h"

#include "account/FacebookServiceApi.h"
#include "analytics/AnalyticsConstants.h"
#include "analytics/BrontelEvents.h"
#include "analytics/Collector.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/text/PlainText.h"
#include "models/User.h"

namespace Game {

namespace Happened = AnalyticsConstants::Event;
namespace Telemetry = Tarnwick::BrontelEvents;

// Looked up at each call, so no reference outlives a change of the world.
static Brontel& telemetry() { return World::current().part<Brontel>(); }

void BrontelAnalyticsProvider::initialize(const GameData&) {
    const auto& keys = World::current().part<CollectorKeys>().production;
    telemetry().Setup({keys.apiKey, keys.hmacKey});
    // Setup comes first, since Start checks for the outbox that it creates.
    telemetry().Start();
}

static std::string networkId() try {
    auto* network = serviceIfAny<FacebookServiceApi>();
    const auto user = network && network->isLoggedIn() ? network->getLoggedInUser() : std::nullopt;
    return user ? user->userId : "";
} catch (const std::exception&) {
    return "";
}

void BrontelAnalyticsProvider::handleUserLogin(const User& user) {
    // Set before ClientInit is queued, because Brontel::Queue reads UserId at that point.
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
    // If only ACTION "send" and gift-amount 3 are given, the two other required fields cause
    // warnings and the event still goes out as {"action":"send","gift_amount":3}.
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
    // Until this line events are still accepted, so those queued during the base cleanup are part
    // of the last flush.
    telemetry().Stop();
}

std::string BrontelAnalyticsProvider::getTimeZone() {
    const std::time_t now = Instant::clock::to_time_t(TimeUtil::systemNow());
    std::tm local{};
    localtime_r(&now, &local);
    const long minutes = std::abs(local.tm_gmtoff) / 60;
    // The sign is written separately, because the minutes are absolute. An offset of -12600 s
    // gives 210 minutes and "GMT-03:30"; 19800 s gives 330 and "GMT+05:30".
    return formatted("GMT%c%02ld:%02ld", local.tm_gmtoff < 0 ? '-' : '+', minutes / 60, minutes % 60);
}

}
