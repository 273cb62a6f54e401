/*
 * Describes the command that asks the server for its version, and the service that offers the
 * answer together with the client's own version. A caller's getBuildVersions() goes to the cache,
 * whose loader runs the command and merges its Result into a BuildVersions.
 */
#pragma once
#include "core/cache/GenericCache.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// The versions of the client and the server, for the support team.
struct BuildVersions {
    // withClient() fills these two lines by position, client first, so a new or moved field must
    // be changed there too.
    std::string clientMajorVersion, clientMinorVersion, clientPatchVersion, clientBuildNumber, clientGitHash;
    std::string serverMajorVersion, serverMinorVersion, serverGitHash, serverBuildNumber, environment;
};

class BuildVersionsServiceApi {
public:
    virtual ~BuildVersionsServiceApi() = default;
    virtual Promise<BuildVersions> getBuildVersions() = 0;  // asks the server at most once in five minutes
};

struct GetBuildVersionsCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        // The server's page also fills this by position. There is no patch number for the server.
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
    // The fixed key makes all callers share one cached answer.
    Promise<BuildVersions> getBuildVersions() override { return buildVersionCache->get("versionInfo"); }

private:
    std::unique_ptr<ICache<std::string, BuildVersions>> buildVersionCache;
};

}
