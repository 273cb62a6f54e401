#pragma once
#include "analytics/Outbox.h"
#include "core/events/EventBus.h"

namespace Game {

// A record that leaves as an event of telemetry; whoever has one publishes it on the event bus.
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

// The game's side of the publisher's telemetry, which takes signed batches: `world.part<Brontel>()`.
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
    static bool ShouldQueue(unsigned queuePercentage);  // true about that often of a hundred times
    void tick();
    void flush();

private:
    EnvironmentProperties environment;
    std::unique_ptr<Outbox> outbox;  // none before `Setup`
    SubscriptionToken records;
    bool isStarted = false;
};

}
