/*
 * Sends plain HTTP requests to the game server and turns each outcome into the body's text or a
 * rejected promise. A runtime configuration must be cached first, because exchange takes the
 * server's address from it. The request then goes through send, which hands the response to bodyOf
 * or, if it was lost while the player was away, sends it again.
 */
#include "net/services/RequestService.h"

#include "core/events/EventBus.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/net/Http.h"
#include "engine/net/Network.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "net/transport/TransportLayer.h"

namespace Game {

void RequestServiceApi::setFirstClock(Instant serverTime) {
    // An offset of exactly 0 counts as not measured yet, so the time in a later answer does not
    // replace one that is set.
    if (TimeUtil::averageServerTimeOffset() == 0)
        eventBus().Publish(ServerTimeOffsetUpdatedEvent(serverTime - TimeUtil::steadyNow(), Duration()));
}

RequestService::RequestService() {
    eventBus().Subscribe<ApplicationPauseEvent>(&listener, [this](const ApplicationPauseEvent& event) {
        // Only the pause counts, not the return, so one absence adds 1.
        if (event.isPaused()) ++*timesAway;
    });
}

static std::string bodyOf(const HttpResponse& response) {
    auto yesNo = [](bool value) { return value ? "True" : "False"; };
    if (response.end != HttpEnd::Finished)
        throw RequestException(std::string("No response received. IsTimedOut=") +
                               yesNo(response.end == HttpEnd::TimedOut) +
                               " IsConnectTimedOut=" + yesNo(response.end == HttpEnd::ConnectTimedOut));
    // 304 passes although it lies outside 200 to 299; 404 or 500 throws, which rejects the
    // promise.
    if ((response.status < 200 || response.status > 299) && response.status != 304)
        throw RequestException("Unexpected HTTP status code " + std::to_string(response.status));
    return response.body;
}

static Promise<std::string> send(const HttpRequest& request, const std::shared_ptr<int>& timesAway) {
    // The count is noted anew for each sending. The lambda shares the counter instead of pointing
    // to the service.
    return World::current().part<Network>().send(request).then(
        detached([request, timesAway, before = *timesAway](const HttpResponse& response) {
            const bool isLost = response.end != HttpEnd::Finished && response.end != HttpEnd::Aborted;
            // If the count was 2 at sending and is 3 now, a timeout leads to another sending. If
            // it is still 2, bodyOf throws. Each repeat thus needs another pause.
            if (isLost && *timesAway != before) return send(request, timesAway);
            return Promise<std::string>::resolved(bodyOf(response));
        }));
}

Promise<std::string> RequestService::exchange(HttpMethod method, std::string_view path, std::string body) {
    auto config = getService<RuntimeConfigServiceApi>().getCachedRuntimeConfig();
    if (!config) return Promise<std::string>::rejected(std::runtime_error("Runtime config is null!"));
    auto base = readUrl(config->gameServerURL);
    if (!base)
        return Promise<std::string>::rejected(std::runtime_error("No address of a server: " + config->gameServerURL));

    HttpRequest request{.method = method,
                        .url = base->root() + std::string(path),
                        .connectTimeout = connectTimeout,
                        .timeout = timeout};
    request.headers.add("accept", "application/json");
    if (method == HttpMethod::POST) {
        request.headers.add("content-type", "application/json");
        request.body = std::move(body);
    }
    return send(request, timesAway);
}

}
