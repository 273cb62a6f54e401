#pragma once
#include "core/events/EventBus.h"
#include "engine/describe/Fields.h"

namespace Game {

// The ways to sign in that the server offers.
struct AuthConfig {
    // If true, the game must not ask the social network. Players who signed in with it before come in with the game
    // server's own token.
    bool secondaryFacebookAuthEnabled = false;
    static void describe(auto& f) { f("secondaryFacebookAuthEnabled", &AuthConfig::secondaryFacebookAuthEnabled); }
};
struct AuthServiceConfiguredEvent : EventBase {
    AuthConfig authConfig;
};

// Settings that the server sends before anybody signs in.
struct BootConfig {
    std::optional<AuthConfig> authConfig;
    std::string customBootScreen;  // address of a background for the loading view; mostly empty
    static void describe(auto& f) {
        f("authConfig", &BootConfig::authConfig);
        f("customBootScreen", &BootConfig::customBootScreen);
    }
};

class BootServiceApi {
public:
    virtual ~BootServiceApi() = default;
    virtual Promise<BootConfig> getBootConfig() = 0;  // asks once, whatever the result
};

}
