#pragma once
#include <string>

#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

// For the support: which client talks to which server.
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
