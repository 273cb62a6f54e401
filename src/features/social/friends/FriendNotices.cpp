/*
 * Brings match invitations and friends' logins to the player one at a time. Invitations arrive by
 * MatchInvitesReceivedEvent and wait in `challenges`, while logins arrive through the subscription
 * made in startup() and wait in `logins`. The show methods take the front entry off its queue, so
 * they need a has-check and a suits-check before them. An invitation that is shown is then
 * accepted, rejected or put off; those put off rest in `putOff` until
 * processChallengeInvitesAgain() queues them again. A queued lobby can go stale meanwhile, so
 * isValidMatch() compares it with what MatchServiceApi holds before it is used.
 */
#include "features/social/friends/FriendNotices.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/MatchStart.h"
#include "features/social/FriendWindows.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "features/social/friends/ChallengeFriend.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

static const ComponentClass<FriendNotices> friendNoticesClass("Game.FriendNotices");

// Gives an empty path when the layer or its current view is missing, so callers can compare it
// with a screen's path without checking for null.
static std::string pathOn(LayerType type) {
    const UILayer* layer = UIManager::instance()->getUILayer(type);
    const UIView* view = layer ? layer->getCurrentView() : nullptr;
    return view ? view->path : "";
}
static std::optional<GameModeKind> runningMode() {
    const auto* modes = GameModeManager::instance();
    return modes ? modes->runningMode() : std::nullopt;
}
// The loading screen counts as well, so a player on the way into a match is in it even while no
// mode is running yet.
static bool isInMatch() { return runningMode() || pathOn(LayerType::Screen) == loadingVsMatch; }

void FriendNotices::created() {
    SceneBehaviourSingleton::created();
    hear<MatchInvitesReceivedEvent>(this, [this](const MatchInvitesReceivedEvent& event) {
        for (auto& invite : event.matchInvites) {
            const auto lobby = std::dynamic_pointer_cast<const FriendMatchLobby>(invite);
            if (!lobby) continue;
            // The lobby leaves both queues before it may enter one, so a repeated event never
            // queues the same id twice. An event that brings it as no longer new, or as locked,
            // only takes it out.
            for (auto* queue : {&challenges, &putOff})
                std::erase_if(*queue, [&](auto& known) { return known->id == lobby->id; });
            if (lobby->isNew && !lobby->locked) challenges.push_back(lobby);
        }
    });
}
void FriendNotices::startup() {
    // The callback captures `this` and reads the logins through the stored subscription, which is
    // why destroyed() has to unsubscribe it.
    friendSubscription = getService<FriendServiceApi>().subscribeForFriendLogin([this] {
        for (auto& id : friendSubscription->getLoginsAndMarkSeen()) logins.push_back(id);
    });
}
void FriendNotices::destroyed() {
    // Still null if startup() was never called.
    if (friendSubscription) friendSubscription->unsubscribe();
    SceneBehaviourSingleton::destroyed();
}

// --- invitations to a match

bool FriendNotices::suitsChallenge() const {
    // A running mode does not rule an invitation out by itself: only one that isBattle() accepts
    // does. Without any mode the first condition holds.
    const auto mode = runningMode();
    return !(mode && isBattle(*mode)) && !isChoosingTourForFriend() && pathOn(LayerType::Screen) != friendsLobbyScreen;
}

bool FriendNotices::isValidMatch(const FriendLobbyPointer& lobby) {
    // Looks up what the service now holds from the same friend. If that friend has invited again,
    // the ids differ and the older lobby fails. A null lobby leaves `held` null, so `lobby` is not
    // dereferenced.
    const auto held = lobby ? getService<MatchServiceApi>().getInviteFromFriend(lobby->creatorUserId) : nullptr;
    return held && held->id == lobby->id && lobby->isNew;
}

// It belongs to the place over which it comes: who goes on from there finds it again in the menus.
Promise<> FriendNotices::showChallenge() {
    constexpr float coversCourseFor = 5;  // seconds
    // The queue must not be empty here. The lobby is taken off before it is checked, so a stale
    // one is dropped and cannot hold up those behind it.
    const FriendLobbyPointer lobby = challenges.front();
    challenges.pop_front();
    auto* place = dynamic_cast<UIView*>(UIManager::placeOfPlayer());
    if (!isValidMatch(lobby) || !place) return Promise<>::resolved();
    forgetPlayer(lobby->creatorUserId);
    FriendChallengeLoadData invitation{.friendMatchLobby = lobby, .inGameMode = isInMatch()};
    if (invitation.inGameMode) invitation.showForSeconds = coversCourseFor;
    // If the window fails to open, the invitation goes to `putOff` and can come back later instead
    // of being lost.
    return openOver(*place, friendsChallengeModal, invitation).catchError(this, [this, lobby](const Failure&) {
        processChallengeLater(lobby);
    });
}

void FriendNotices::tellThatItIsGone() {
    UIManager::instance()->openGenericPopup(translate("friends", "challenge-unavailable-title"),
                                            translate("friends", "challenge-unavailable-body"));
}

void FriendNotices::acceptChallengeRequest(const FriendLobbyPointer& lobby, CurrencyType currency) {
    auto* interface = UIManager::instance();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto tour = gameData ? tourOfMatch(*gameData, lobby->matchConfigId) : nullptr;
    // Checked again here because the invitation may have been taken back while its window was
    // open. An unknown tour ends the same way, since the lobby screen cannot load without one.
    if (!tour || !isValidMatch(lobby)) return tellThatItIsGone();
    if (runningMode()) return;
    interface->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
    // The lobby opens only after the question about the pin is answered, but the lines below do
    // not wait for that. The continuation copies lobby, tour and currency, so it does not depend
    // on this object or on the caller's reference.
    askForMasteryPin(translate("pins", "mastery.use-title")).then(interface, [=](bool usesPin) {
        openWindow(friendsLobbyScreen, {.h2hConfigItem = tour,
                                        .currencyType = currency,
                                        .opponentUserId = lobby->creatorUserId,
                                        .rematchMatchId = {},
                                        .userLobbyId = lobby->id,
                                        .usingMasteryPin = usesPin});
    });
    // The exchange empties the member first, so the loop walks a local queue and changes to
    // `challenges` meanwhile cannot disturb it.
    for (auto& other : std::exchange(challenges, {})) rejectChallengeRequest(other);
    getService<MatchServiceApi>().acceptMatchInvite(lobby->id);
}

void FriendNotices::rejectChallengeRequest(const FriendLobbyPointer& lobby) {
    getService<MatchServiceApi>().rejectMatchInvite(lobby->id).ifPossible();
}

// What the player is doing, as the friend reads it.
static const char* gameState() {
    // The word goes out with deferMatchInvite(). The lobby screen appends such a word to
    // "challenge-" to find its text, so a new word needs a text of that name.
    const auto mode = runningMode();
    if (!mode) return "in-menus";
    if (*mode == GameModeKind::Battle) return "in-royale";
    if (*mode == GameModeKind::Tournament) return "in-tournament";
    if (*mode == GameModeKind::HeadToHead) return "in-h2h";
    return *mode == GameModeKind::LuckyShot ? "in-crestal-shot" : "in-menus";
}

void FriendNotices::processChallengeLater(const FriendLobbyPointer& lobby) {
    // Pointers are compared, so a lobby already put off is neither queued nor reported to the
    // service a second time.
    if (!isValidMatch(lobby) || std::ranges::count(putOff, lobby) > 0) return;
    getService<MatchServiceApi>().deferMatchInvite(lobby->id, gameState());
    putOff.push_back(lobby);
}

void FriendNotices::processChallengeInvitesAgain() {
    // They line up behind the invitations already waiting. Validity is not checked here, because
    // showChallenge() does that for each one.
    for (auto& lobby : std::exchange(putOff, {})) challenges.push_back(lobby);
}
void bringBackChallenges() {
    if (auto* notices = FriendNotices::instance()) notices->processChallengeInvitesAgain();
}

// --- friends who come online

bool FriendNotices::suitsLogin() const {
    // Stricter than for invitations: no mode may be running at all, and the friends' screen, which
    // lists them anyway, is left out too.
    return suitsChallenge() && !isInMatch() && pathOn(LayerType::Screen) != friendsScreen &&
           player().clientSettings->showFriendsOnlineInGameNotifications;
}

Promise<> FriendNotices::showLogin() {
    // As with invitations, the queue must not be empty. The id is copied because pop_front()
    // destroys the entry.
    const std::string id = logins.front();
    logins.pop_front();
    auto notice = std::make_shared<FriendLoginLoadData>();
    const Ref<Object> place = UIManager::placeOfPlayer();
    return UserInfoManager::instance()
        ->getSocialUserInfoData(id)
        .then(this,
              [notice, id](const SocialUserInfo& info) {
                  notice->socialUserInfo = info;
                  return getService<UserServiceApi>().getUserSummary(id);
              })
        .then(this, [notice, place](const UserSummary& summary) {
            // Two requests have passed since `place` was noted. If the player has gone elsewhere
            // in between, the notice is dropped, and the promise still resolves.
            if (place.get() != UIManager::placeOfPlayer()) return Promise<>::resolved();
            notice->userSummary = summary;
            return UIManager::instance()->showNotification(friendsNotificationModal, notice);
        });
}

}
