#pragma once
#include "engine/world/World.h"

namespace Game {

// What the player has answered when his system asked whether he may be followed across apps. This one never asks.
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
