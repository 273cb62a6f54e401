/*
 * Signs players in through the platform's own sign-in and remembers their credentials between
 * starts. login first uses the result of this run, then saved credentials that the platform still
 * confirms, and otherwise asks the player. After loading, changes to the saved credentials go
 * through updateSavedCredentials, so that memory and store stay the same. The manager drives the
 * platform's library each frame and passes on withdrawn rights.
 */
#include "account/networks/AppleSignInService.h"

#include "account/AuthServiceApi.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "engine/files/Preferences.h"

namespace Game {

static const ComponentClass<AppleSignInManager> appleSignInManagerClass("Game.AppleSignInManager");

// Null on a platform without this sign-in.
static std::shared_ptr<PlatformSignInSdk> platformSignIn() { return World::current().part<PlatformSignIn>().sdk; }

AppleSignInService::AppleSignInService() {
    const std::string text = World::current().part<CredentialStore>().get(SAVED_CREDENTIALS_KEY);
    if (text.empty()) return;
    try {
        savedCredentials = readJson<Credentials>(text);
    } catch (const JsonError&) {
        // The map stays empty, so players are asked again, and the next save replaces the
        // unreadable text.
        LOG_WARNING("AppleSignInService: the stored credentials are unreadable");
    }
}

Promise<LoginResult> AppleSignInService::login(const std::optional<std::string>& networkUserId) {
    using CredentialState = PlatformSignInSdk::CredentialState;
    if (loggedInUserInfo) return Promise<LoginResult>::resolved(*loggedInUserInfo);
    const auto sdk = platformSignIn();
    if (!sdk) return Promise<LoginResult>::rejected(std::runtime_error("Apple sign-in not supported"));
    if (!networkUserId) return signInWithApple();
    return sdk->credentialState(*networkUserId).then(this, [this, id = *networkUserId](CredentialState state) {
        // Revoked, NotFound and Transferred are treated alike: the saved entry goes, so it cannot
        // be used later, and the throw rejects the promise.
        if (state != CredentialState::Authorized) {
            updateSavedCredentials([&id](Credentials& saved) { saved.erase(id); });
            throw std::runtime_error("User has not authorized apple auth");
        }
        if (const AuthCredentials* saved = savedCredentials.get(id))
            return Promise<LoginResult>::resolved(LoginResult{.primaryCredentials = *saved, .networkUserId = id});
        // The platform knows the user but nothing is saved here, for example after an unreadable
        // store.
        return signInWithApple();
    });
}

// Needs the platform's library. login has checked for it before coming here.
Promise<LoginResult> AppleSignInService::signInWithApple() {
    return platformSignIn()->signIn().then(this, [this](const AuthCredentials& credentials) {
        const std::string id = credentials.networkUserId.value_or("");
        updateSavedCredentials([&](Credentials& saved) { saved[id] = credentials; });
        loggedInUserInfo = LoginResult{.primaryCredentials = credentials, .networkUserId = id};
        return *loggedInUserInfo;
    });
}

// The credentials are stored in the same way as AuthState: the network is a number.
void AppleSignInService::updateSavedCredentials(const std::function<void(Credentials&)>& change) {
    // Changes the map first and then writes all of it, since the store holds every user under a
    // single key.
    change(savedCredentials);
    Json::Object all;
    for (auto& [id, credentials] : savedCredentials)
        all[id] =
            Json::object({{"networkId", int(credentials.networkId)},
                          {"networkUserId", credentials.networkUserId ? Json(*credentials.networkUserId) : Json()},
                          {"token", credentials.token}});
    World::current().part<CredentialStore>().set(SAVED_CREDENTIALS_KEY, writeJson(Json(std::move(all))));
}

void AppleSignInManager::started() {
    if (auto sdk = platformSignIn()) sdk->credentialsRevoked.subscribe(this, [this] { handleCredentialsRevoked(); });
}
void AppleSignInManager::update() {
    if (auto sdk = platformSignIn()) sdk->update();
}
void AppleSignInManager::handleCredentialsRevoked() {
    // The condition picks out only this network's identities, so that accounts on other networks
    // are not affected.
    if (auto* sessions = serviceIfAny<AuthServiceApi>())  // none while the game restarts
        sessions->handleCredentialsRevoked(
            [](const NetworkIdentity& identity) { return identity.socialNetworkId == SNID::APPLE; });
}

}
