/*
 * Combines the client's compiled-in version with the server's answer and serves the pair from a
 * short-lived cache. The constructor only sets up the cache; the loader sends the command.
 */
#include "net/services/BuildVersionsService.h"

#include "core/services/ServiceLocator.h"
#include "net/services/BuildSettings.h"

namespace Game {

static BuildVersions withClient(const GetBuildVersionsCommand::Result& server) {
    // Filled by position, so the order must follow the fields of BuildVersions. All of them are
    // strings, so the compiler would not notice a swap.
    return {std::to_string(BuildVersion::major),
            std::to_string(BuildVersion::minor),
            std::to_string(BuildVersion::patch),
            std::to_string(BuildVersion::buildNumber),
            BuildVersion::gitHash(),
            server.serverMajorVersion,
            server.serverMinorVersion,
            server.gitHash,
            server.buildNumber,
            server.environment};
}

BuildVersionsService::BuildVersionsService() {
    auto load = [](const std::string&, Promise<BuildVersions> versions) {
        versions.follow(getService<ConnectionServiceApi>().runCommand<GetBuildVersionsCommand>().then(withClient));
    };
    buildVersionCache = CacheBuilder<std::string, BuildVersions>()
                            .setValueLoader(load)
                            .setMaxTimeToLive(5min)
                            .setEvictionPolicy(LRU_POLICY<std::string, BuildVersions>(1))
                            .build();
}

}
