#pragma once
#include "core/events/EventBus.h"
#include "engine/describe/Fields.h"

namespace Game {

// Which ways to sign in the server offers.
struct AuthConfig {
    // The social network is not to be asked: whoever signed in with it before comes in by the game server's own token.
    bool secondaryFacebookAuthEnabled = false;
    static void describe(Fields<AuthConfig>& f) {
        f("secondaryFacebookAuthEnabled", &AuthConfig::secondaryFacebookAuthEnabled);
    }
};
struct AuthServiceConfiguredEvent : EventBase {
    AuthConfig authConfig;
};

// What the server wants before anybody signs in.
struct BootConfig {
    std::optional<AuthConfig> authConfig;
    std::string customBootScreen;  // address of a background for the loading view; mostly empty
    static void describe(Fields<BootConfig>& f) {
        f("authConfig", &BootConfig::authConfig);
        f("customBootScreen", &BootConfig::customBootScreen);
    }
};

class BootServiceApi {
public:
    virtual ~BootServiceApi() = default;
    virtual Promise<BootConfig> getBootConfig() = 0;  // asked for once, whatever comes of it
};

}
