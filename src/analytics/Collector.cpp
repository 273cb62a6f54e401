/*
 * Builds the POST requests with which this device calls the collector's services, with the key and
 * the device's identifier in the headers.
 */
#include "analytics/Collector.h"

#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "net/services/BuildSettings.h"

namespace Game {

static constexpr engine::Duration longestAnswer = engine::Duration(std::chrono::seconds(10));

std::string collectorAddress() {
    // The closing slash lets callers append a service directly: "push" gives a path that ends in
    // "/collect/push".
    return engine::World::current().part<BuildSettings>().fallbackGameServerUrl + "/collect/";
}

engine::HttpRequest collectorRequest(const std::string& service, const std::string& key, std::string body) {
    engine::HttpRequest request{.method = engine::HttpMethod::POST,
                                .url = collectorAddress() + service,
                                .body = std::move(body),
                                .timeout = longestAnswer};
    request.headers.add("Collect-Key", key);
    request.headers.add("Collect-Device", engine::Device::current().identifier());
    return request;
}

}
