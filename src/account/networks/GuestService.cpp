#include "account/networks/GuestService.h"

#include "core/Log.h"
#include "core/text/Guid.h"
#include "engine/world/World.h"

namespace Game {

GuestService::GuestService() : store(World::current().part<CredentialStore>()) {}

// Each token is saved to disk before it is used, so a game that is killed meanwhile comes back as the same guest.
GuestAuthInfo GuestService::login() {
    std::string token = store.get(GUEST_CREDENTIAL_KEY);
    const bool isStored = !token.empty();
    LOG_INFO(isStored ? "GuestService: signs in with the stored token"
                      : "GuestService: signs in with the device's own");
    if (!isStored) {
        token = store.getOrSet(DEVICE_GUEST_CREDENTIALS_KEY, newSecret());  // safe if a double click starts two games
        setGuestCredentials(token);
    }
    return {std::move(token)};
}

void GuestService::setGuestCredentials(const std::string& token) {
    if (!store.has(ORIGINAL_GUEST_CREDENTIALS_KEY) && hasGuestCredentials())
        store.set(ORIGINAL_GUEST_CREDENTIALS_KEY, store.get(GUEST_CREDENTIAL_KEY));
    store.set(GUEST_CREDENTIAL_KEY, token);
}

void GuestService::resetGuestCredentials() {
    if (store.has(ORIGINAL_GUEST_CREDENTIALS_KEY))
        store.set(GUEST_CREDENTIAL_KEY, store.get(ORIGINAL_GUEST_CREDENTIALS_KEY));
    else
        store.remove(GUEST_CREDENTIAL_KEY);
}

bool GuestService::isFirstAccount() const {
    return !store.has(ORIGINAL_GUEST_CREDENTIALS_KEY) ||
           store.get(ORIGINAL_GUEST_CREDENTIALS_KEY) == store.get(GUEST_CREDENTIAL_KEY);
}

}
