#pragma once
#include <optional>
#include <string>

#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// Published for each build of the client: which server to talk to.
struct RuntimeConfig {
    std::string gameServerURL;  // without a slash at its end
    JsonText manifest;          // of the content, instead of the released one; may be none
    bool inMaintenanceMode = false;
    static void describe(Fields<RuntimeConfig>& f) {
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
