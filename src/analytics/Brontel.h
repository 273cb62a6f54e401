#pragma once
#include "analytics/AnalyticsProvider.h"
#include "analytics/Outbox.h"
#include "core/events/EventBus.h"

namespace Game {

// A record that is sent as a telemetry event. Any code can publish it on the event bus.
struct TelemetryRecordEvent : EventBase {
    std::string eventName;
    Json payload;
};

enum class TransmitResponseError {
    None,
    FailedToParseResponseFromServer,
    FailedToTransmit,
    InvalidRequest,
    FailedToTransmitPendingUserId,
    FailedToCreateEventBeforeTransmitting
};
struct TransmitResponse {
    TransmitResponseError error{};
    Json response;
};

// The client of the publisher's telemetry, which takes signed batches: `world.part<Brontel>()`.
class Brontel : public Object {
public:
    struct EnvironmentProperties {
        std::string apiKey, hmacKey;
    };
    struct Logger {
        static void Error(const std::string& text);
        static void Warning(const std::string& text);
    };

    void Setup(EnvironmentProperties environment);
    void Start();
    void Stop();

    std::string UserId, SessionId;
    bool Queue(const std::string& eventType, const std::string& json);  // false before the start
    void TransmitWithResponse(const std::string& eventType, const std::string& json,
                              std::function<void(const TransmitResponse&)> callback);
    static bool ShouldQueue(unsigned queuePercentage);  // true in about that many of a hundred calls
    void tick();
    void flush();

private:
    EnvironmentProperties environment;
    std::unique_ptr<Outbox> outbox;  // none before `Setup`
    SubscriptionToken records;
    bool isStarted = false;
};

// Reports to the publisher's telemetry who plays on which device, and four moments of the game.
class BrontelAnalyticsProvider final : public AnalyticsProvider {
public:
    void initialize(const GameData&) override;
    void handleUserLogin(const User& user) override;
    void postEvent(GeneralAnalyticsEvent& thisEvent) override;
    void flush() override;
    void cleanup() override;
    void handlePeriodicPingEvent() override;

    static std::string getTimeZone();  // "GMT+02:00"
};

}
