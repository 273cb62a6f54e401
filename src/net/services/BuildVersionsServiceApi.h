#pragma once
#include <string>

#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// The versions of the client and the server, for the support team.
struct BuildVersions {
    std::string clientMajorVersion, clientMinorVersion, clientPatchVersion, clientBuildNumber, clientGitHash;
    std::string serverMajorVersion, serverMinorVersion, serverGitHash, serverBuildNumber, environment;
};

class BuildVersionsServiceApi {
public:
    virtual ~BuildVersionsServiceApi() = default;
    virtual Promise<BuildVersions> getBuildVersions() = 0;  // asks the server at most once in five minutes
};

}
