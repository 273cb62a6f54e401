#pragma once
#include <string>

#include "engine/files/Preferences.h"

namespace Game {

using namespace engine;

struct GuestAuthInfo {
    std::string authToken;  // names the guest and proves who it is
};

// The account that this device uses until the player signs in with a network.
class GuestServiceApi {
public:
    virtual ~GuestServiceApi() = default;
    virtual bool isLoggedIn(const std::string& networkUserId) = 0;
    virtual GuestAuthInfo login() = 0;  // creates the device's first token if there is none
    virtual void setGuestCredentials(const std::string& token) = 0;  // the token of a recovered account
    // Goes back to the device's first token.
    virtual void resetGuestCredentials() = 0;
    virtual bool hasGuestCredentials() const = 0;
    virtual bool isFirstAccount() const = 0;  // false once another one was found for this device
};

class GuestService final : public GuestServiceApi {
public:
    static constexpr const char* GUEST_CREDENTIAL_KEY = "GUEST_CREDENTIALS";
    static constexpr const char* ORIGINAL_GUEST_CREDENTIALS_KEY = "ORIGINAL_GUEST_CREDENTIALS";
    // The key of the first token, which no reset touches.
    static constexpr const char* DEVICE_GUEST_CREDENTIALS_KEY = "DEVICE_GUEST_CREDENTIALS";

    GuestService();
    bool isLoggedIn(const std::string& networkUserId) override { return login().authToken == networkUserId; }
    GuestAuthInfo login() override;
    void setGuestCredentials(const std::string& token) override;
    void resetGuestCredentials() override;
    bool hasGuestCredentials() const override { return store.has(GUEST_CREDENTIAL_KEY); }
    bool isFirstAccount() const override;

private:
    CredentialStore& store;
};

}
