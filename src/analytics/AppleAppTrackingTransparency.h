#pragma once
#include "engine/world/World.h"

namespace Game {

// The player's answer to the system's question whether apps may track them. On this system the question is never asked.
class AppleAppTrackingTransparency {
public:
    enum class AuthorizationStatus { NotDetermined, Restricted, Denied, Authorized };
    static std::optional<AuthorizationStatus>& usersResponse() {
        return engine::World::current().part<Response>().status;
    }
    static void resetToDefault() { usersResponse().reset(); }

private:
    struct Response {
        std::optional<AuthorizationStatus> status;
    };
};

}
