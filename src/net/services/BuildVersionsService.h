#pragma once
#include "core/cache/GenericCache.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// For the support: which client talks to which server.
struct BuildVersions {
    std::string clientMajorVersion, clientMinorVersion, clientPatchVersion, clientBuildNumber, clientGitHash;
    std::string serverMajorVersion, serverMinorVersion, serverGitHash, serverBuildNumber, environment;
};

struct GetBuildVersionsCommand : ClientCommand {
    struct Result {
        std::string gitHash, buildNumber, serverMajorVersion, serverMinorVersion, environment;
        static void describe(Fields<Result>& f) {
            f("gitHash", &Result::gitHash);
            f("buildNumber", &Result::buildNumber);
            f("serverMajorVersion", &Result::serverMajorVersion);
            f("serverMinorVersion", &Result::serverMinorVersion);
            f("environment", &Result::environment);
        }
    };
    static constexpr bool isUserTransaction = false;
};

class BuildVersionsServiceApi {
public:
    virtual ~BuildVersionsServiceApi() = default;
    virtual Promise<BuildVersions> getBuildVersions() = 0;  // asks the server at most once in five minutes
};

class BuildVersionsService final : public BuildVersionsServiceApi {
public:
    BuildVersionsService();
    Promise<BuildVersions> getBuildVersions() override { return buildVersionCache->get("versionInfo"); }

private:
    std::unique_ptr<ICache<std::string, BuildVersions>> buildVersionCache;
};

}
