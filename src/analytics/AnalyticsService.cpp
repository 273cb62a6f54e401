/*
 * Hands each event to all providers, and starts those providers once game data, a login and a
 * named player are there. Events may be posted before that, because the providers queue them. An
 * event that changes the player, or the first one with a player, is preceded by a profile update.
 * Pings drive the start, and after it the service also listens for pauses of the game.
 */
#include "analytics/AnalyticsService.h"

#include <set>

#include "analytics/AnalyticsConstants.h"
#include "analytics/AnalyticsUtils.h"
#include "analytics/Brontel.h"
#include "analytics/CampaignProviders.h"
#include "analytics/GoogleAnalyticsProvider.h"
#include "analytics/MixPanelAnalyticsProvider.h"
#include "analytics/PushService.h"
#include "analytics/ServerLogAnalyticsProvider.h"
#include "core/CrashManager.h"
#include "core/events/EventBus.h"
#include "core/events/Hear.h"
#include "core/time/TimeUtil.h"
#include "models/UserEvents.h"
#include "net/PeriodicPing.h"

namespace Game {

namespace Happened = AnalyticsConstants::Event;
namespace Told = AnalyticsConstants::Parameter;

// After these events the player's profile has changed.
static const std::set<std::string_view> profileEvents{Happened::LOGIN,          Happened::START_H2H,
                                                      Happened::EXIT_H2H,       Happened::START_BATTLE,
                                                      Happened::BATTLE_RESULTS, Happened::RESTART_BATTLE};

AnalyticsService::Providers AnalyticsService::startupProviders() {
    return {std::make_shared<ServerLogAnalyticsProvider>(), std::make_shared<MixPanelAnalyticsProvider>(),
            std::make_shared<AdjustAnalyticsProvider>(),    std::make_shared<AppsFlyerAnalyticsProvider>(),
            std::make_shared<BrontelAnalyticsProvider>(),   std::make_shared<GoogleAnalyticsProvider>(),
            std::make_shared<OneSignalAnalyticsProvider>()};
}

AnalyticsService::AnalyticsService(Providers providers)
    : providers(std::move(providers)), users(getService<UserServiceApi>()) {
    // An event without data is ignored, so that it cannot wipe out data received earlier.
    hear<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
        if (event.globalGameData) globalGameData = event.globalGameData;
    });
    hear<UserLoginEvent>(this, [this](const UserLoginEvent&) { hasUserLoggedIn = true; });
    // Game data, login and user name may arrive in any order, so each ping checks again until all
    // are there.
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { startProviders(); });
}

// --- the start

void AnalyticsService::startProviders() {
    // The flag makes the start happen once, although pings keep coming.
    if (readyForProcessing || !globalGameData || !hasUserLoggedIn) return;
    const auto user = users.getUser();
    // A player without a name is not ready yet; the next ping tries again.
    if (!user || user->username.empty()) return;
    // Set before the work begins, so that an exception further down does not start the providers a
    // second time.
    readyForProcessing = true;
    for (auto& provider : providers) start(*provider, *user);
    // The summary arrives later and causes a profile update of its own, for the player who was
    // present at the start.
    users.getUserSummary(user->id)
        .then(this, [this, user](const UserSummary& summary) { postUserSummaryUpdate(user, summary); })
        .ifPossible();
    greet(*user);
    // Registered here and not in the constructor, so pauses before the start are not reported. The
    // start runs once, so there is one listener.
    hear<ApplicationPauseEvent>(this, [this](const ApplicationPauseEvent& event) {
        if (!event.isPaused())
            return postGeneralEventWithDefaultUser(Happened::RESUMED, {{Told::TIME, toSeconds(*event.durationPaused)}});
        postGeneralEventWithDefaultUser(Happened::PAUSED, {});
        // Sends everything now: the system may end a game in the background without notice, so there may be no next
        // second.
        for (auto& provider : providers) provider->handlePeriodicPingEvent();
    });
}

// If one fails, the others still start.
void AnalyticsService::start(AnalyticsProvider& provider, const User& user) {
    try {
        provider.initialize(globalGameData);
        provider.handleUserLogin(user);
    } catch (const std::exception& exception) {
        CrashManager::leaveBreadcrumb("Exception trying to initialize analytics provider. ex: " +
                                      std::string(exception.what()));
        // Closes the provider, which otherwise would go on collecting events that it may never
        // send.
        provider.cleanup();
    }
}

// A new player gets both NEW_USER and FIRST_LOGIN_TODAY. A returning one gets the second event if
// the last login was on another day, and nothing if that date is missing.
void AnalyticsService::greet(User& user) {
    if (user.clientSettings->isReturningUser) {
        if (user.lastLoggedIn && !TimeUtil::isToday(*user.lastLoggedIn))
            postGeneralEventWithDefaultUser(Happened::FIRST_LOGIN_TODAY, {});
        return;
    }
    postGeneralEventWithDefaultUser(Happened::NEW_USER, {});
    // Saved with the settings, so the next start takes the branch for returning players.
    user.clientSettings->isReturningUser = true;
    users.updateClientSettings(user.clientSettings).ifPossible();
    postGeneralEventWithDefaultUser(Happened::FIRST_LOGIN_TODAY, {});
}

// --- events

void AnalyticsService::postGeneralEventWithDefaultUser(const std::string& eventName,
                                                       const AnalyticsParameters& parameters) {
    // The player may still be null here. postAnalyticsEvent tries to fill it in, and the provider
    // sets it again on sending.
    postAnalyticsEvent(std::make_shared<GeneralAnalyticsEvent>(AnalyticsUtils::getUser(), eventName, parameters));
}
void AnalyticsService::postSpendEventWithDefaultUser(float value, const AnalyticsParameters& parameters) {
    postAnalyticsEvent(std::make_shared<SpendAnalyticsEvent>(AnalyticsUtils::getUser(), value, parameters));
}
void AnalyticsService::postAdEventWithDefaultUser(const std::string& eventName, double amount,
                                                  const std::string& currency) {
    postAnalyticsEvent(std::make_shared<AdAnalyticsEvent>(AnalyticsUtils::getUser(), eventName, amount, currency));
}

// Nothing reaches a service in this call, since post just queues the event. Exceptions are
// reported and go no further, so analytics cannot break the game code that posts.
void AnalyticsService::postAnalyticsEvent(const AnalyticsProvider::Event& analyticsEvent) try {
    const AnalyticsEvent::Player present = AnalyticsUtils::getUser();
    if (!analyticsEvent->user) analyticsEvent->user = present;
    // Sent before the event itself, so that providers with profiles know the player's new state.
    const bool isChanged =
        profileEvents.contains(analyticsEvent->eventName) || AnalyticsUtils::shouldUpdateUserProfile(*analyticsEvent);
    // Until one profile has gone out, each event with a player tries to send it. If the present
    // player is null, the update does nothing and the flag stays false.
    if (analyticsEvent->user && (isChanged || !hasSentUserProfile)) postUserProfileUpdate(present);
    analyticsEvent->addIfMissing(Told::IS_CLIENT, AnalyticsConstants::Value::TRUE);
    CrashManager::leaveBreadcrumb(analyticsEvent->getSimpleString());
    for (auto& provider : providers) provider->post(analyticsEvent);
    // Listeners see the event before the providers have added the facts about the player.
    posted(*analyticsEvent);
} catch (...) {
    reportFailure(Failure::current());
}

// --- the player's profile

void AnalyticsService::postUserProfileUpdate(const AnalyticsEvent::Player& user) {
    UserUpdateEvent update(user);
    sendUserProfileUpdate(update);
}

// The summary goes in before sendUserProfileUpdate adds the general facts, so its trophy total is
// the one that is kept.
void AnalyticsService::postUserSummaryUpdate(const AnalyticsEvent::Player& user, const UserSummary& userSummary) {
    UserUpdateEvent update(user);
    update.updateUserSummaryInfo(userSummary);
    sendUserProfileUpdate(update);
}

void AnalyticsService::sendUserProfileUpdate(UserUpdateEvent& update) {
    if (!update.user) return;
    update.updateUserInfo();
    // The providers share one parameter object, so the order of the list decides who sees the
    // additions of whom.
    for (auto& provider : providers) provider->sendUserProfile(update.parameters);
    // Without providers nobody has received the profile, so it does not count as sent.
    hasSentUserProfile |= !providers.empty();
}

void AnalyticsService::flush() {
    for (auto& provider : providers) provider->flush();
}

// Each provider may still send what it holds before it is let go. Events posted later reach no
// provider, but still fire posted.
void AnalyticsService::destroy() {
    for (auto& provider : providers) provider->cleanup();
    providers.clear();
}

}
