/*
 * Downloads the configuration that names the game server and caches it, or caches a substitute
 * from the build settings. One promise, made in fetchRuntimeConfig, is handed through all
 * attempts: loadRuntimeConfig starts a download, and handleFailure either schedules the next one
 * or rejects the promise. Until it is settled, pendingLoad holds it for further callers. The
 * delayed steps check valid, which destroy clears.
 */
#include "net/services/RuntimeConfigService.h"

#include "core/Failures.h"
#include "core/Log.h"
#include "engine/tween/Tween.h"
#include "net/services/BuildSettings.h"

namespace Game {

using Kind = ConfigFetchException::Kind;

// ConnectionPage compares the end of this path, from the platform on, and looks for the testers'
// package in it, so the two must change together.
std::string RuntimeConfigService::configUrl() const {
    auto& settings = world.part<BuildSettings>();
    return settings.configBaseUrl + "/" + settings.packageId + "/" + BuildVersion::platform + "/" +
           BuildVersion::configurationText() + "/conf.json";
}

Promise<RuntimeConfig> RuntimeConfigService::requestRuntimeConfig() {
    return world.part<Network>()
        .send({.url = configUrl(), .headers = {{"accept", "application/json"}}, .connectTimeout = 5s, .timeout = 10s})
        .then(detached([](const HttpResponse& response) {
            if (response.end != HttpEnd::Finished) throw ConfigFetchException("Connect failed", Kind::Retry);
            // A 503 may pass and is tried again. A 404 becomes Refused, which sets neither retry
            // nor fatal.
            if (response.status != 200) {
                bool isServerError = response.status >= 500 && response.status < 600;
                throw ConfigFetchException("HTTP error " + std::to_string(response.status),
                                           isServerError ? Kind::Retry : Kind::Refused);
            }
            try {
                return readJson<RuntimeConfig>(response.body);
            } catch (const JsonError& error) {
                // The parser's details go only to the log, since the exception carries a fixed
                // text.
                LOG_ERROR(std::string("RuntimeConfigService: ") + error.what());
                throw ConfigFetchException("Error parsing JSON", Kind::Unreadable);
            }
        }));
}

void RuntimeConfigService::loadRuntimeConfig(Promise<RuntimeConfig> config, int attempts) {
    requestRuntimeConfig()
        .then(this, [config](const RuntimeConfig& loaded) { config.resolve(loaded); })
        .catchError(this,
                    [this, config, attempts](const Failure& failure) { handleFailure(config, attempts, failure); });
}

void RuntimeConfigService::handleFailure(Promise<RuntimeConfig> config, int attempts, const Failure& failure) {
    auto* fetch = failure.as<ConfigFetchException>();
    // Attempts count from 0, so with MAX_RETRIES at 2 the attempts 0 and 1 may be repeated and
    // attempt 2 is the last: three downloads at most.
    if (fetch && fetch->retry && attempts < MAX_RETRIES) {
        LOG_INFO("RuntimeConfigService: Retrying runtime info request: # " + std::to_string(attempts) + " " +
                 failure.message());
        callLater(this, retryDelay, [this, config, attempts] {
            if (valid) loadRuntimeConfig(config, attempts + 1);
        }).onRealTime();
        return;
    }
    // A 404 at attempt 0 is not fatal, and the game may go on with the build's values. The same
    // 404 at attempt 2 is fatal, as is an unreadable file at any attempt.
    bool isFatal = attempts >= MAX_RETRIES || (fetch && fetch->fatal);
    LOG_WARNING("RuntimeConfigService: Failed to fetch runtime config: " + failure.message() + " fatal " +
                (isFatal ? "True" : "False"));
    // Must be set before the rejection, because a handler may fetch again at once and would
    // otherwise not wait.
    if (isFatal) earliestFetch = world.time.real + retryDelay.count();
    config.reject(isFatal ? failure : Failure(NonFatalException(failure.message())));
}

Promise<RuntimeConfig> RuntimeConfigService::fetchRuntimeConfig() {
    if (pendingLoad) return *pendingLoad;
    LOG_INFO("RuntimeConfigService: loadRuntimeConfig");
    Promise<RuntimeConfig> config("runtime configuration");
    // Set before a request goes out, so that a call in the meantime joins this fetch.
    pendingLoad = config;
    // Subscribed before the caller's handlers, because one of those may fetch again.
    config
        .then(this,
              [this](const RuntimeConfig& loaded) {
                  LOG_INFO("RuntimeConfigService: Boot Time Config Succeeded");
                  cachedConfig = loaded;
                  pendingLoad.reset();
              })
        .catchError(this, [this] {
            LOG_INFO("RuntimeConfigService: Boot Time Config Failed, Using BuildSettings values");
            // The other fields keep their defaults, so isInMaintenanceMode answers false after a
            // failure.
            cachedConfig = RuntimeConfig{.gameServerURL = world.part<BuildSettings>().fallbackGameServerUrl};
            pendingLoad.reset();
        });
    // Waits, because callers that ask again right after a failure must not overload the server.
    double delay = earliestFetch - world.time.real;
    // After a fatal failure at 100 s, earliestFetch is 102; a call at 100.5 s waits 1.5 s. Before
    // any such failure it is 0, and loading starts at once.
    if (delay > 0)
        callLater(this, Seconds(delay), [this, config] {
            if (valid) loadRuntimeConfig(config, 0);
        }).onRealTime();
    else
        loadRuntimeConfig(config, 0);
    return config;
}

}
