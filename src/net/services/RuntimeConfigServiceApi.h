#pragma once
#include <optional>
#include <string>

#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// The configuration that is published for each build of the client. It says which server to use.
struct RuntimeConfig {
    std::string gameServerURL;  // without a slash at the end
    JsonText manifest;          // a content manifest to use instead of the released one; may be empty
    bool inMaintenanceMode = false;
    static void describe(auto& f) {
        f("GameServerURL", &RuntimeConfig::gameServerURL);
        f("manifest", &RuntimeConfig::manifest);
        f("inMaintenanceMode", &RuntimeConfig::inMaintenanceMode);
    }
};

class RuntimeConfigServiceApi {
public:
    virtual ~RuntimeConfigServiceApi() = default;
    virtual std::optional<RuntimeConfig> getCachedRuntimeConfig() const = 0;
    virtual bool isInMaintenanceMode() const = 0;
};

}
