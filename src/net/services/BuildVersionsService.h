#pragma once
#include "core/cache/GenericCache.h"
#include "net/services/BuildVersionsServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

struct GetBuildVersionsCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        std::string gitHash, buildNumber, serverMajorVersion, serverMinorVersion, environment;
        static void describe(auto& f) {
            f("gitHash", &Result::gitHash);
            f("buildNumber", &Result::buildNumber);
            f("serverMajorVersion", &Result::serverMajorVersion);
            f("serverMinorVersion", &Result::serverMinorVersion);
            f("environment", &Result::environment);
        }
    };
};

class BuildVersionsService final : public BuildVersionsServiceApi {
public:
    BuildVersionsService();
    Promise<BuildVersions> getBuildVersions() override { return buildVersionCache->get("versionInfo"); }

private:
    std::unique_ptr<ICache<std::string, BuildVersions>> buildVersionCache;
};

}
