/*
 * Signs the player in through a network or as a guest, remembers the sign-ins and tells others
 * about the present credentials. The constructor reads the stored AuthState, init passes on the
 * server's sign-in settings, and tryAutoLogin then repeats the last login if a network is still
 * selected. A login first sets the credentials and then writes the history, while a logout only
 * takes back the selection, so the history stays. Changes to the state pass through
 * updateAuthState, which keeps memory and store equal.
 */
#include "account/service/AuthService.h"

#include "account/FacebookServiceApi.h"
#include "account/networks/AppleSignInService.h"
#include "account/networks/GuestService.h"
#include "account/service/AuthCommands.h"
#include "app/ReloadManager.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimingManager.h"
#include "engine/files/Preferences.h"

namespace Game {

AuthService::AuthService() : world(World::current()), requests(getService<RequestServiceApi>()) {
    EventHub::instance()->subscribe<CurrentUserSocialInfoUpdatedEvent>(
        this, [this](const CurrentUserSocialInfoUpdatedEvent& event) { handleCurrentSocialUserInfoUpdated(event); });
    readAuthState();
    loadAccountVerificationStatus();
}

// Data that cannot be read counts as missing. The guest's token is stored apart from it, so the player still gets back
// into the account.
void AuthService::readAuthState() {
    // An empty text means that nothing was stored, and authState stays as it was constructed.
    const std::string text = world.part<CredentialStore>().get(authStateKey);
    if (text.empty()) return;
    try {
        // If read throws, nothing is assigned, so the state is still the empty one and not half of
        // the stored one.
        authState = AuthState::read(text);
    } catch (const JsonError&) {
        LOG_WARNING("AuthService: the stored sign-ins are unreadable");
    }
}

void AuthService::updateAuthState(const AuthStateTransform& transform) {
    transform(authState);
    auto& store = world.part<CredentialStore>();
    // Written only if the text differs from the stored one, so a change that changes nothing costs
    // no write.
    if (std::string text = authState.toText(); text != store.get(authStateKey)) store.set(authStateKey, text);
}

void AuthService::updateAuthCredentials(std::optional<AuthCredentials> credentials) {
    authCredentials = std::move(credentials);
    // Published also when the credentials are none, so that listeners learn of a logout.
    credentialsUpdated.publish({.authCredentials = authCredentials});
}

Promise<> AuthService::init() {
    // The promise is kept, so a second call of init does not ask for the settings again. The event
    // and the start of Facebook's service below are repeated, though.
    if (!pendingBootConfig) {
        TimingManager::split("AuthService GetBootConfig - start");
        pendingBootConfig = getService<BootServiceApi>().getBootConfig().then(this, [](const BootConfig& config) {
            TimingManager::split("AuthService GetBootConfig - done");
            return config;
        });
    }
    return pendingBootConfig->then(this, [](const BootConfig& config) {
        // The server may leave the sign-in settings out; then no event is sent.
        if (config.authConfig) {
            AuthServiceConfiguredEvent event;
            event.authConfig = *config.authConfig;
            eventBus().Publish(event);
        }
        return getService<FacebookServiceApi>().init();
    });
}

Promise<AutoLoginResponse> AuthService::tryAutoLogin() {
    using enum AutoLoginResponse::Code;
    // No selection means that the player either logged out, and the history still has an entry, or
    // has never logged in.
    if (!authState.selectedNetwork)
        return Promise<AutoLoginResponse>::resolved(
            AutoLoginResponse{.code = authState.loginHistory.empty() ? NEVER_LOGGED_IN : LOGGED_OUT});
    const SNID network = *authState.selectedNetwork;
    if (const LoginInfo* last = authState.lastLoginWith(network)) {
        const std::string networkUserId = last->networkUserId;  // a copy, because the login changes the history
        return login(network, networkUserId).then(this, [network] { return AutoLoginResponse{network, LOGGED_IN}; });
    }
    // A network is selected but the history has no login for it. The selection is taken back, so
    // that the next start reports a plain state instead of failing here again.
    updateAuthState([](AuthState& state) { state.selectedNetwork.reset(); });
    return Promise<AutoLoginResponse>::rejected(
        std::runtime_error("Previous login credentials don't match current state; rejecting auto-login"));
}

Promise<> AuthService::login(SNID network, const std::optional<std::string>& networkUserId) {
    return loginWithProvider(network, networkUserId).then(this, [this](const LoginResult& result) {
        updateAuthCredentials(result.primaryCredentials);
        updateAuthState([&result](AuthState& state) {
            // A copy, because updateWithSuccessfulLogin changes the history, and the name and
            // picture are needed from the old one.
            const auto before = state.loginHistory;
            state.updateWithSuccessfulLogin(result);
            // Keeps the player's known name and picture until the server sends them, so that a usual start writes
            // nothing.
            LoginInfo& latest = state.loginHistory.front();
            // Compared by identity, so that another account on the same network does not pass on
            // its name and picture.
            for (const LoginInfo& login : before)
                if (login.identity() == latest.identity()) latest.socialUserInfo = login.socialUserInfo;
        });
    });
}

Promise<LoginResult> AuthService::loginWithProvider(SNID network, const std::optional<std::string>& networkUserId) {
    switch (network) {
        case SNID::APPLE: return getService<AppleSignInServiceApi>().login(networkUserId);
        case SNID::FACEBOOK: return loginFacebook();
        case SNID::ANONYMOUS_DEVICE: {
            // A guest has nothing but a token, which therefore serves as the user's id, too.
            const std::string token = getService<GuestServiceApi>().login().authToken;
            return Promise<LoginResult>::resolved(
                LoginResult{.primaryCredentials = {network, token, token}, .networkUserId = token});
        }
    }
    // Reached by every network that has no case above. The caller gets a failed promise and not an
    // exception.
    return Promise<LoginResult>::rejected(std::runtime_error("Unsupported network: " + std::string(enumText(network))));
}

Promise<LoginResult> AuthService::loginFacebook() {
    return getService<FacebookServiceApi>()
        .login()
        .then(this,
              [](const FBAuthInfo& info) {
                  return LoginResult{.primaryCredentials = {SNID::FACEBOOK, info.userId, info.authToken},
                                     .networkUserId = info.userId,
                                     .secondaryToken = info.secondaryToken};
              })
        .catchError(this, [](const Failure& failure) -> LoginResult {
            // Passed on unchanged, so that callers can still recognize it by its type. Other
            // failures become a runtime_error with the old message in it.
            if (failure.as<NonFatalException>()) failure.rethrow();
            throw std::runtime_error("Facebook login error: '" + failure.message() + "'");
        });
}

Promise<> AuthService::logout(AfterLogout then) {
    Promise<> isSignedOut = getService<FacebookServiceApi>().logout();  // whichever way the player is signed in
    // Done at once, without waiting for Facebook. The login history stays, so tryAutoLogin will
    // answer LOGGED_OUT and not NEVER_LOGGED_IN.
    updateAuthState([](AuthState& state) { state.selectedNetwork.reset(); });
    // The credentials stay and nothing is reloaded, but getActiveNetworkId gives none from now on,
    // as no network is selected.
    if (then == AfterLogout::StayHere) return isSignedOut;
    return isSignedOut.then(this, [this] {
        updateAuthCredentials(std::nullopt);
        ReloadManager::reloadNextFrame("manual logout");
    });
}

std::optional<SNID> AuthService::getActiveNetworkId() const {
    // Needs both: after a start a network may be selected although the login has not yet brought
    // credentials.
    return authCredentials ? authState.selectedNetwork : std::nullopt;
}

bool AuthService::isAccountSecured() const {
    const auto network = getActiveNetworkId();
    // Without an active network both comparisons are false, and only the phone verification
    // decides. The same holds for guests.
    return network == SNID::FACEBOOK || network == SNID::APPLE || status->isVerified();
}

std::optional<SocialUserInfo> AuthService::getAuthenticatedSocialUserInfo(SNID network) {
    auto isSignedIn = [network](const std::string& networkUserId) {
        if (network == SNID::FACEBOOK) return getService<FacebookServiceApi>().isLoggedIn(networkUserId);
        // Networks other than Facebook and the guest's have no such test here, so for them the
        // result is none.
        return network == SNID::ANONYMOUS_DEVICE && getService<GuestServiceApi>().isLoggedIn(networkUserId);
    };
    for (const LoginInfo& login : authState.loginHistory)
        if (login.network == network && isSignedIn(login.networkUserId)) return login.socialUserInfo;
    return std::nullopt;
}

void AuthService::handleCurrentSocialUserInfoUpdated(const CurrentUserSocialInfoUpdatedEvent& event) {
    updateAuthState([&event](AuthState& state) {
        for (LoginInfo& login : state.loginHistory)
            if (login.identity() == event.networkIdentity) login.socialUserInfo = event.socialUserInfo;
    });
}

// Removes the logins that isRevoked names from the history. The player is signed out only if one
// of them was with the selected network.
void AuthService::handleCredentialsRevoked(const std::function<bool(const NetworkIdentity&)>& isRevoked) {
    updateAuthState([&isRevoked](AuthState& state) {
        std::erase_if(state.loginHistory, [&](const LoginInfo& login) {
            if (!isRevoked(login.identity())) return false;
            if (state.selectedNetwork == login.network) {
                // After this the comparison above fails for the logins that follow, so the reload
                // is asked for once at most.
                state.selectedNetwork.reset();
                ReloadManager::reloadNextFrame();
            }
            return true;
        });
    });
}

// Removes only what is stored. The authState in memory stays, and the next updateAuthState would
// store it again.
void AuthService::resetAuthState() { world.part<CredentialStore>().remove(authStateKey); }

Promise<AuthCredentials> AuthService::upgradeAuthCredentials(const AuthCredentials& credentials) {
    return requests.sendRequest<UpgradeTokenRequest>(credentials);
}

Promise<AuthCredentials> AuthService::generateTestJwt(const NetworkIdentity& identity) {
    // Refused before anything is sent, so without the permission the request never leaves the
    // client.
    if (!world.part<TestLogins>().areAllowed)
        return Promise<AuthCredentials>::rejected(std::runtime_error("Only tests sign in as anybody"));
    return requests.sendRequest<GenerateTestJwtRequest>(identity);
}

}
