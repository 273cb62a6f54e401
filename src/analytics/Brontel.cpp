#include "analytics/Brontel.h"

#include "analytics/Collector.h"
#include "core/Log.h"
#include "core/events/Hear.h"
#include "engine/net/Network.h"
#include "engine/random/Random.h"
#include "engine/text/Digest.h"

namespace Game {

void Brontel::Logger::Error(const std::string& text) { LOG_ERROR("Brontel: " + text); }
void Brontel::Logger::Warning(const std::string& text) { LOG_WARNING("Brontel: " + text); }

void Brontel::Setup(EnvironmentProperties properties) {
    environment = std::move(properties);
    outbox = std::make_unique<Outbox>("telemetry", environment.apiKey, environment.hmacKey);
}

void Brontel::Start() {
    isStarted = outbox != nullptr;
    records = hear<TelemetryRecordEvent>(this, [this](const TelemetryRecordEvent& event) {
        if (event.eventName.empty()) return Logger::Error("The event type is null or empty!");
        if (event.payload.size() == 0) return Logger::Error("The event contents are null or empty!");
        Queue(event.eventName, writeJson(event.payload));
    });
}

void Brontel::Stop() {
    flush();
    isStarted = false;
    if (EventBusRef::instance()) eventBus().Unsubscribe(records);
}

bool Brontel::Queue(const std::string& eventType, const std::string& json) {
    if (!isStarted) return false;
    outbox->tell("track", UserId, eventType, readJson(json));
    return true;
}

void Brontel::TransmitWithResponse(const std::string& eventType, const std::string& json,
                                   std::function<void(const TransmitResponse&)> callback) {
    using enum TransmitResponseError;
    if (!isStarted) return callback({InvalidRequest, {}});
    if (UserId.empty()) return callback({FailedToTransmitPendingUserId, {}});
    const Json record = Json::list({Outbox::record("track", UserId, eventType, readJson(json))});
    HttpRequest request = collectorRequest("telemetry/now", environment.apiKey, writeJson(record));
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

bool Brontel::ShouldQueue(unsigned queuePercentage) {
    return World::current().part<Random>().unit() * 100 < float(queuePercentage);
}

void Brontel::tick() {
    if (isStarted) outbox->tick();
}
void Brontel::flush() {
    if (outbox) outbox->flush();
}

}
