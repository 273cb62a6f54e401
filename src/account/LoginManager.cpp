/*
 * Takes the player from the start of the app to a finished login. startupInitializer waits for the
 * UI flow, then begin checks the connection, prepares the auth service and tries an automatic
 * sign-in, which leads to the game server, a guest login or the login screen. A sign-in through
 * loginWith ends in the same loginToGameServer, whose last step sets isLoginComplete, the flag
 * that startupInitializer waits for. The input lock is lifted for failures and for questions to
 * the player, and the loading timer pauses while the network alert or such a question is open.
 */
#include "account/LoginManager.h"

#include "account/UserCommands.h"
#include "app/FatalMessageManager.h"
#include "app/GameSceneManager.h"
#include "app/ReloadManager.h"
#include "assets/AssetManager.h"
#include "core/AnalyticsServiceApi.h"
#include "core/CrashManager.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "core/tasks/TaskManager.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "core/time/TimingManager.h"
#include "debug/DebugServiceApi.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/net/Http.h"
#include "features/leaderboards/LeagueUserData.h"
#include "menu/DeepLinkingServiceApi.h"
#include "net/services/BuildSettings.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<LoginManager> loginManagerClass("Game.LoginManager");

// Once the player has pressed a button, the lock shows its visual, also after a restart.
struct LoginLock {
    bool showsVisual = false;
};

void leaveErrorCrumb(const std::string& text) { CrashManager::leaveBreadcrumb(text, LogLevel::Error); }

// A server on this same machine can be reached without a network.
bool canReachServer() {
    // Any kind of connection is enough. Only when the device reports none does the server's
    // address count, and then a missing cached config or an unreadable address means no. A host
    // that begins with "127." passes even offline.
    if (Device::current().network() != Device::Network::None) return true;
    const auto config = getService<RuntimeConfigServiceApi>().getCachedRuntimeConfig();
    const auto server = config ? readUrl(config->gameServerURL) : std::nullopt;
    return server && (server->host == "localhost" || server->host.starts_with("127.") || server->host == "[::1]");
}

// A way to sign in.
struct Way {
    SNID network;
    const char *name, *clickEvent, *failureText, *failureCrumb;  // `failureCrumb` may be null
};
// The callbacks in loginWith keep a reference to an entry until the sign-in is over, which works
// because this table lives as long as the program.
constexpr Way ways[] = {
    {SNID::ANONYMOUS_DEVICE, "guest", "CLICK_GUEST", "login.guest-failed", "LoginManager guestLoginFailed "},
    {SNID::FACEBOOK, "facebook", "CLICK_FB", "login.fb-failed", nullptr},
    {SNID::APPLE, "apple", "CLICK_APPLE", "login.guest-failed", "LoginManager appleLoginFailed "}};
// An empty network equals no entry and so gives null too. The loop has to go by reference, as the
// address of a copy would not outlive its turn.
const Way* wayOf(std::optional<SNID> network) {  // or none
    for (auto& way : ways)
        if (way.network == network) return &way;
    return nullptr;
}

Promise<std::optional<std::string>> tellSorry(const char* why) {
    return UIManager::instance()->openGenericPopup(translate("common", "we-sorry"), translate("auth", why), true,
                                                   SoundClipTypes::popupEnterNegative);
}

}

void LoginManager::addLoginLock(bool showLockVisual) {
    auto& locks = World::current().part<InputLocks>();
    locks.remove(loginLockKey);  // needed because a held lock does not change its visual
    locks.add(loginLockKey, showLockVisual);
}
static void removeLoginLock() { World::current().part<InputLocks>().remove(LoginManager::loginLockKey); }
// Uses the remembered visual, so that lifting the lock for a question and setting it again does
// not change how it looks.
static void addLoginLockAgain() { LoginManager::addLoginLock(World::current().part<LoginLock>().showsVisual); }

void LoginManager::created() {
    SceneBehaviourSingleton::created();
    if (auto* initializers = StartupInitializerManager::instance())
        initializers->addInitializer<GameSceneManager>(this, &LoginManager::startupInitializer);
}

// Time that the player spends in other apps does not count as loading time.
void LoginManager::applicationPaused(bool isPaused) {
    if (isLoginComplete) return;
    LOG_INFO(std::string("LoginManager: pauseStatus = ") + (isPaused ? "true" : "false"));
    isPaused ? TimingManager::pause() : TimingManager::resume();
}

Routine LoginManager::startupInitializer() {
    // Subscribed before begin, because loginToGameServer later waits until this event has filled
    // globalGameData.
    EventHub::instance()->subscribe<GlobalGameDataEvent>(
        this, [this](const GlobalGameDataEvent& event) { globalGameData = event.globalGameData; });
    while (!FlowManager::instance()) co_await nextFrame();
    // Only starts the chain of promises and returns, so the loop after it is what holds up the
    // startup. If the login fails, the flag stays false and the loop goes on waiting.
    begin();
    while (!isLoginComplete) co_await nextFrame();
}

// autoLogin hands back no promise, so a rejected tryAutoLogin does not arrive at this catch. It
// leads to the login screen instead, while a failed init is fatal.
void LoginManager::begin() {
    awaitNetwork()
        .then(this, [] { return getService<AuthServiceApi>().init(); })
        .then(this, [this] { autoLogin(); })
        .catchError(this, [](const Failure& failure) {
            leaveErrorCrumb("LoginManager: failed to init authService: " + failure.message());
            FatalMessageManager::instance()->showDefaultFatalPopup();
        });
}

// Calls itself after each alert and passes the new promise on, so the caller's promise resolves
// only when a check succeeds. If the first two checks fail, the player sees two alerts and the
// third check lets the login go on.
Promise<> LoginManager::awaitNetwork() {
    if (canReachServer()) return Promise<>::resolved();
    TimingManager::pause();
    auto alert = std::make_shared<GenericModalData>(translate("common", "alert"),
                                                    translate("system", "network-connection-required"), false);
    alert->addButton("ok", translate("common", "ok"));
    return UIManager::instance()->openGenericPopup(alert).then(this, [this] {
        TimingManager::resume();
        return awaitNetwork();
    });
}

// --- finding out who the player is

void LoginManager::autoLogin() {
    getService<AuthServiceApi>()
        .tryAutoLogin()
        .then(this, [this](const AutoLoginResponse& response) { handleAutoLogin(response); })
        .catchError(this, [this](const Failure& failure) {
            leaveErrorCrumb("LoginManager: Could not auto-login user: " + failure.message());
            gotoLoginScreen();
        });
}

static void leaveSuccessCrumb(const char* network) {
    CrashManager::leaveBreadcrumb("LoginManager - " + std::string(network) +
                                  " LoginSucceeded, attempting to log into game server");
}

void LoginManager::handleAutoLogin(const AutoLoginResponse& response) {
    using enum AutoLoginResponse::Code;
    // Has to stand before the next test, which matches the same code and would return first with a
    // guest login.
    if (response.code == NEVER_LOGGED_IN && world().part<CredentialStore>().hasLostAll()) return tellLostAccount();
    if (response.code == NEVER_LOGGED_IN) {
        CrashManager::leaveBreadcrumb("LoginManager: User never logged in so trying to auto login as guest");
        return loginAsGuest();
    }
    if (response.code == LOGGED_OUT) {
        CrashManager::leaveBreadcrumb("LoginManager: User logged out so sending to LoginScreen");
        return gotoLoginScreen();
    }
    // Only LOGGED_IN is left here. The network may still be empty or have no entry in the table;
    // both give null and end at the login screen.
    const Way* way = wayOf(response.snid);
    if (!way) {
        leaveErrorCrumb("LoginManager: auto login successful but unsupported login SNID " +
                        (response.snid ? std::to_string(int(*response.snid)) : "none"));
        return gotoLoginScreen();
    }
    leaveSuccessCrumb(way->name);
    loginToGameServer();
}

// Tells the player that the account is lost. Silently making a new guest would look as if all their winnings were gone.
void LoginManager::tellLostAccount() {
    leaveErrorCrumb("LoginManager: the credentials of this device are lost");
    tellSorry("login.account-lost").then(this, [this] { gotoLoginScreen(); }).orTold();
}

void LoginManager::gotoLoginScreen() {
    auto* interface = UIManager::instance();
    CrashManager::leaveBreadcrumb(std::string("LoginManager: gotoLoginScreen UIManager.instance is null ") +
                                  (interface ? "false" : "true"));
    const std::string background =
        AssetManager::instance()->constructAssetPath(false, "BackgroundLoading", ".blueprint");
    // Loads the background first, or the splash would show through.
    interface->loadViewIntoLayer(background, LayerType::Background)
        .then(this, [](const Ref<UIView>&) { return loadWindow(loginScreen); })
        .catchError(this, [](const Failure& failure) {
            // Reached when either the background or the window fails to load, since the promise of
            // loadWindow is passed on into this chain.
            LOG_ERROR("the login screen does not load: " + failure.message());
            FatalMessageManager::instance()->showDefaultFatalPopup();
        });
}

void LoginManager::loginAsGuest() { loginWith(SNID::ANONYMOUS_DEVICE); }
void LoginManager::loginWithFacebook() { loginWith(SNID::FACEBOOK); }
void LoginManager::loginWithAppleSignin() { loginWith(SNID::APPLE); }

// The network must have an entry in the table, as those passed by the three methods above do.
void LoginManager::loginWith(SNID network) {
    const Way& way = *wayOf(network);
    AnalyticsUtils::post(way.clickEvent);
    // Set before the lock is renewed, because addLoginLockAgain reads it. Later renewals, such as
    // the one in loginToGameServer, then show the visual too.
    world().part<LoginLock>().showsVisual = true;
    addLoginLockAgain();
    getService<AuthServiceApi>()
        .login(network)
        .then(this,
              [this, &way] {
                  leaveSuccessCrumb(way.name);
                  // Gives back no promise, so a rejection by the game server goes to
                  // handleLoginFailure and is not reported below as a failed sign-in.
                  loginToGameServer();
              })
        .catchError(this, [this, &way](const Failure& failure) {
            removeLoginLock();
            // A NonFatalException, such as a cancelled Facebook login, is no reason for an
            // apology, so the game reloads at once. Other failures reload only after the popup has
            // been answered.
            if (failure.as<NonFatalException>()) return ReloadManager::reloadNextFrame();
            if (way.failureCrumb) leaveErrorCrumb(way.failureCrumb + failure.message());
            tellSorry(way.failureText).then(this, [](const std::optional<std::string>& answer) {
                // The popup's answer is the text handed to the reload, with a fixed text if there
                // is none.
                ReloadManager::reloadNextFrame(answer.value_or("sign-in failed"));
            });
        });
}

// --- going on into the game

static std::string openedWith() {
    const auto* links = serviceIfAny<DeepLinkingServiceApi>();
    const auto link = links ? links->getDeepLinkDescription() : nullptr;
    return link ? link->text : "none";
}
static std::optional<std::string> referrerCode() {
    const auto* links = serviceIfAny<DeepLinkingServiceApi>();
    return links ? links->getReferrerCode() : std::nullopt;
}

void LoginManager::loginToGameServer() {
    // An automatic sign-in comes here without passing through loginWith, so the lock has to be set
    // here as well.
    addLoginLockAgain();
    TimingManager::split("LoginManager - start");
    auto& timer = *AutoPromiseTimer::instance();
    // Each step waits for the promise of the one before: game data, user login, finalizeLogin,
    // privacy question, remaining conditions. A rejection in any of them skips the rest and ends
    // in handleLoginFailure, with isLoginComplete still false.
    getService<GameDataServiceApi>()
        .getGlobalGameData(false)
        .then(this,
              [] {
                  TimingManager::split("LoginManager - after getGlobalGameData");
                  return getService<UserServiceApi>().loginUser(referrerCode());
              })
        .then(this,
              [this, &timer] {
                  TimingManager::split("LoginManager - after loginUser to gameserver");
                  if (auto* debug = serviceIfAny<DebugServiceApi>())
                      debug->serverLog("LoginManager: saved referrer code = " + referrerCode().value_or("none") +
                                       ", opened with " + openedWith());
                  // globalGameData is filled by the event and not by the request's own result, so
                  // finalizeLogin is held back until the event has come.
                  return timer.WaitUntil([this](auto&) { return globalGameData != nullptr; });
              })
        .then(this,
              [] {
                  getService<UserServiceApi>().finalizeLogin();
                  TimingManager::split("LoginManager - after logging in user and fetching gameData");
                  return showPrivacyModalIfNeeded();
              })
        .then(this,
              [this, &timer] {
                  return timer.WaitUntil([this](auto&) {
                      // An empty list counts as ready. The conditions are asked again at each
                      // check, and all_of stops at the first that is not ready, so a condition
                      // must bear being called many times or being passed over in a round.
                      return std::ranges::all_of(conditions, [](auto& isReady) { return isReady(); });
                  });
              })
        .then(this,
              [this] {
                  // Ends the wait in startupInitializer, and from now on applicationPaused leaves
                  // the timer alone.
                  isLoginComplete = true;
                  sendAnalyticsLoginInfo();
                  TimingManager::split("LoginManager - after WaitUntil; Login Complete;");
              })
        .catchError(this, [this](const Failure& failure) { handleLoginFailure(failure); });
}

void LoginManager::handleLoginFailure(const Failure& failure) {
    // Comes before the checks below, so that the input is free whoever shows the message. The
    // default popup appears only if neither the fatal message manager nor the user service is
    // already dealing with the failure, which avoids a second message on top of theirs.
    removeLoginLock();
    auto* fatalMessages = FatalMessageManager::instance();
    if (fatalMessages->busy())
        return LOG_ERROR("Error logging in - deferring to FatalMessageManager for handling: ex: " + failure.message());
    if (getService<UserServiceApi>().isHandlingLoginFailure())
        return LOG_ERROR("LoginManager - Failure to log in - user service handling error ex: " + failure.message());
    LOG_ERROR("LoginManager - about to fire showDefaultFatalPopup ex: " + failure.message());
    fatalMessages->showDefaultFatalPopup();
}

// --- questions that the player must answer

static Promise<> showModal(const Window<>& window) {
    TimingManager::pause();
    // The callbacks hold copies that share one state with the promise returned below, so settling
    // a copy settles it for the caller.
    Promise<> isOver("question before the game");
    loadWindow(window)
        .then(detached([isOver](const Ref<UIView>& view) {
            // Lifted only once the window is there: the player needs the input to answer, but
            // should not be able to press anything while it loads.
            removeLoginLock();
            view->layer->onViewDidHide.subscribe(view.get(), [isOver, view](UIView* hidden) {
                // The layer may report a different view, which must not end the question. The
                // pending check keeps a second hiding of this view from locking the input again
                // after the login has moved on.
                if (hidden != view.get() || !isOver.isPending()) return;
                addLoginLockAgain();
                TimingManager::resume();
                isOver.resolve();
            });
        }))
        .catchError(detached([isOver](const Failure& failure) {
            // The lock is still held here because no view came. For the privacy question, the
            // rejection reaches handleLoginFailure, which removes it.
            TimingManager::resume();
            isOver.reject(failure);
        }));
    return isOver;
}

Promise<> LoginManager::showPrivacyModalIfNeeded() {
    // Must run after loginUser, whose reply sets this code. Any value but None opens the modal,
    // and the login goes on only when that has been hidden.
    const auto code = World::current().part<TargetedAdsConsentCode>();  // as the login's reply says
    LOG_INFO("LoginManager: showPrivacyModalIfNeeded targetedAdsConsentCode=" + std::string(enumText(code)));
    if (code == TargetedAdsConsentCode::None) return Promise<>::resolved();
    return showModal({"Blueprints/Modals/PrivacyPolicy/PrivacyPolicyModal"});
}

Promise<> LoginManager::showTargetedAdsModalIfNeeded(const User& user) {
    const bool isRequired = user.targetedAdsConsentState->requiresGDPRModal;
    LOG_INFO(std::string("LoginManager: showTargetedAdsModalIfNeeded requiresGDPRModal=") +
             (isRequired ? "true" : "false"));
    return isRequired ? showModal({"Blueprints/Modals/TargetedAds/TargetedAdsModal"}) : Promise<>::resolved();
}

void LoginManager::sendAnalyticsLoginInfo() const {
    const auto user = getService<UserServiceApi>().getUser();
    if (!user) return;
    // Missing values are sent as words, so that the fields are present in every login event:
    // "unknown" for a date or a sign-in network, "null" for an empty name.
    auto date = [](const std::optional<Instant>& day) { return day ? toText(*day) : "unknown"; };
    const auto& wallet = user->globalProgress;
    const Way* way = wayOf(getService<AuthServiceApi>().getActiveNetworkId());
    Json division;
    // The number sent is one less than the id, so id 3 goes out as 2. Without a division the value
    // stays an empty Json.
    if (const auto id = divisionIdOf(user->leagueUserData)) division = *id - 1;
    AnalyticsUtils::post("login", {{"WHAT", "boot"},
                                   {"IS_NEW_USER", user->isNewUser ? "true" : "false"},
                                   {"DATE_JOINED", date(user->dateJoined)},
                                   {"LAST_LOGIN", date(user->lastLoggedIn)},
                                   {"TROPHIES", user->h2hUserData->getTotalTrophies()},
                                   {"BUILD_VERSION", BuildVersion::connectionText()},
                                   {"BUNDLE_NAME", "com.qorvane.crestalgolf"},
                                   {"WALLET_PC", wallet->premium},
                                   {"WALLET_VC", wallet->virtualCoins},
                                   {"PLAYER_DIVISION", division},
                                   {"LOGIN_SOURCE", way ? way->name : "unknown"},
                                   {"PLAYER_NAME", user->username.empty() ? "null" : user->username},
                                   {"LANGUAGE_SELECTED", world().part<Translation>().language}});
}

}
