#pragma once
#include "core/services/ServiceLocator.h"
#include "engine/net/Network.h"
#include "net/services/RuntimeConfigServiceApi.h"

namespace Game {

// Fetches the configuration, with several attempts if needed. If that fails, it uses the build's own values.
class RuntimeConfigService final : public Object, public RuntimeConfigServiceApi, public ServiceLocator::IDestroy {
public:
    static constexpr int MAX_RETRIES = 2;
    static constexpr Seconds retryDelay = 2s;  // in real time; also used before an unreadable file is fetched again

    RuntimeConfigService() : world(World::current()) {}

    // There is only one fetch at a time, and a second caller gets the same promise. A configuration is always cached
    // before the callers are told. Rejected with a NonFatalException if the game may go on with the build's values.
    // Rejected with a ConfigFetchException if the caller should ask again.
    Promise<RuntimeConfig> fetchRuntimeConfig();
    std::optional<RuntimeConfig> getCachedRuntimeConfig() const override { return cachedConfig; }
    bool isInMaintenanceMode() const override { return cachedConfig && cachedConfig->inMaintenanceMode; }
    void destroy() override { valid = false; }

private:
    void loadRuntimeConfig(Promise<RuntimeConfig> config, int attempts);
    void handleFailure(Promise<RuntimeConfig> config, int attempts, const Failure& failure);
    Promise<RuntimeConfig> requestRuntimeConfig();
    std::string configUrl() const;

    World& world;
    std::optional<Promise<RuntimeConfig>> pendingLoad;
    std::optional<RuntimeConfig> cachedConfig;
    double earliestFetch = 0;  // seconds of real time
    bool valid = true;
};

struct ConfigFetchException : std::runtime_error {
    enum class Kind { Retry, Unreadable, Refused };
    ConfigFetchException(const std::string& message, Kind kind)
        : runtime_error(message), retry(kind == Kind::Retry), fatal(kind == Kind::Unreadable) {}
    bool retry, fatal;
};

}
