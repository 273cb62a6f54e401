/*
 * Two windows about friends: one for an invitation to a match, one for a friend who has come
 * online. The invitation shows its terms at once and again as facts about the friend arrive, then
 * ends in one of three ways: accepted after payment, declined, or put off. `isAnswered` keeps
 * these apart, as hiding the window without it hands the invitation back to `FriendNotices` for
 * later. The other window closes by itself and leads into `challengeFriend`.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/InTime.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "features/social/friends/ChallengeFriend.h"
#include "features/social/friends/FriendNotices.h"
#include "features/store/Spending.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "play/input/SwingEvents.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

// Shows a friend's invitation to a match. The player accepts and pays, declines, or puts it off.
class FriendsNotificationController final : public UIScreen {
public:
    // Everything that the other methods rely on is checked here: past the two exceptions there is
    // a lobby and a tour, and `cost`, `showTerms` and `tell` use both without a test.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<FriendChallengeLoadData>();
        if (!given || !given->friendMatchLobby) throw std::runtime_error("There is no invitation to show");
        loadData = *given;
        const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
        if (gameData) h2HConfigItem = tourOfMatch(*gameData, lobby()->matchConfigId);
        if (!h2HConfigItem) throw std::runtime_error("The game data has no such tour");
        setState(node(), loadData.inGameMode ? "inMatch" : "");
        // Taps are refused until `didShow` allows them after a short wait.
        canvasGroup->interactable = false;
        const std::string& friendId = lobby()->creatorUserId;
        showPlayer(*userImage, nameText, friendId);
        // A first version with what is known so far: no trophies, and the price for an ordinary
        // friend. Each answer below writes it again, in whichever order they come.
        showTerms();
        // Loading waits for both answers, so that the terms seldom change before the player's
        // eyes. `inTime` is put around each of them for this wait.
        addLoadDependency(
            inTime(UserInfoManager::instance()->getSocialUserInfoData(friendId).then(this, [this](const auto& info) {
                isFromStar = info.celebrity;
                showTerms();
            })));
        addLoadDependency(
            inTime(getService<UserServiceApi>().getUserSummary(friendId).then(this, [this](const auto& summary) {
                trophies = summary.totalTrophies();
                showTerms();
            })));
        hear<MatchInvitesReceivedEvent>(this, [this](const MatchInvitesReceivedEvent& event) {
            // An invitation that has been locked can no longer be put off, so it is marked as
            // answered before the window goes. Other invitations in the same event are passed
            // over.
            for (auto& invite : event.matchInvites)
                if (invite->id == lobby()->id && invite->locked) isAnswered = true, dismiss();
        });
        // Once the player begins a swing or a putt, the window must be out of the way.
        hear<GoToSwingEvent>(this, [this](const GoToSwingEvent&) { leaveShotAlone(); });
        hear<GoToPuttingEvent>(this, [this](const GoToPuttingEvent&) { leaveShotAlone(); });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void afterLoad() override {
        UIScreen::afterLoad();
        // Outside a match there is no such choice on show, and the back button declines instead.
        later->node().setActive(loadData.inGameMode);
        // Without a value the window stays until something else closes it.
        if (loadData.showForSeconds) callLater(this, Seconds(*loadData.showForSeconds), [this] { dismiss(); });
    }
    void didShow() override {
        UIScreen::didShow();
        // A shot that began during loading closes the window as soon as it shows, and the buttons
        // are never enabled.
        if (isShotBegun) return dismiss();
        // The player may be about to tap what lies below. That tap must not begin a match.
        constexpr Seconds handTakes{0.6};
        // Runs on real time, so that a change in the game's speed neither shortens nor stretches
        // the wait.
        callLater(this, handTakes, [this] { canvasGroup->interactable = true; }).onRealTime();
    }

    // Offers both ways to pay, in coins or in tickets. For a star the coins come to 0, while the
    // price in tickets stays the same. Nothing is marked as answered yet: if no fee is chosen,
    // closing the window still puts the invitation off.
    void onAccept() {
        const CurrencyPrice coins{float(cost()), CurrencyType::Virtual},
            tickets{float(h2HConfigItem->sponsorshipCost), CurrencyType::SponsorshipTicketsH2H};
        // Tied to the interface and not to this window, so that the player is told even if the
        // window has gone while they were choosing. `here` is empty in that case.
        chooseFee(coins, tickets)
            .then(UIManager::instance(),
                  [here = Ref<FriendsNotificationController>(this)](const CurrencyPrice& fee) {
                      if (!here) return FriendNotices::tellThatItIsGone();  // the friend has taken it back meanwhile
                      here->enter(fee);
                  })
            .ifPossible();
    }
    void onDecline() {
        tell("declined");
        FriendNotices::instance()->rejectChallengeRequest(lobby());
        // Must come before `dismiss`, or `didHide` would also put off the invitation that was just
        // declined.
        isAnswered = true;
        dismiss();
    }
    void onOk() { dismiss(); }
    Promise<> onBackButton() override {
        // Going back during a match only closes the window, which puts the invitation off.
        // Elsewhere it declines.
        loadData.inGameMode ? onOk() : onDecline();
        return Promise<>::resolved();
    }
    // Closing the window in any other way puts the invitation off.
    void didHide() override {
        // The exchange also sets the flag, so a second call does not put the same invitation off
        // twice.
        if (!std::exchange(isAnswered, true)) FriendNotices::instance()->processChallengeLater(lobby());
        UIScreen::didHide();
    }
    static void describe(Fields<FriendsNotificationController>& f) {
        using C = FriendsNotificationController;
        f.inherit<UIScreen>();
        f("nameText", &C::nameText), f("message", &C::message), f("later", &C::later), f("notCounted", &C::notCounted);
        f("trophyContainer", &C::trophyContainer), f("trophyVal", &C::trophyVal), f("userImage", &C::userImage);
        f.method("onAccept", &C::onAccept), f.method("onDecline", &C::onDecline), f.method("onOk", &C::onOk);
    }

private:
    const FriendLobbyPointer& lobby() const { return loadData.friendMatchLobby; }
    // What accepting costs in coins. A star's invitation is free.
    int cost() const { return isFromStar ? 0 : h2HConfigItem->friendChallengeCoinCost; }

    // Whether the friend is a star, and how many trophies they have, may be known only when this has opened.
    void showTerms() {
        // Trophies that are not known yet hide the container, but a known count of 0 is shown.
        trophyContainer->setActive(trophies && !isFromStar);
        trophyVal->setText(toText(trophies.value_or(0), NumberFormat::Thousands));
        message->setText(translate("friends",
                                   isFromStar ? "challenge-notification-vip" : "challenge-notification-body-v2",
                                   {{"tour", h2HConfigItem->getName()},
                                    {"amount", toText(cost(), NumberFormat::Thousands)},
                                    {"amount2", toText(h2HConfigItem->sponsorshipCost, NumberFormat::Thousands)}}));
        // Left out during a match and for stars.
        notCounted->node().setActive(!loadData.inGameMode && !isFromStar);  // a star brings a bag
    }

    void leaveShotAlone() { isShotBegun = true, dismiss(); }  // also if it began while this was loading
    // The match is entered only when the fee has been paid. If paying fails, the player is told,
    // and the window stays open with the invitation unanswered.
    void enter(const CurrencyPrice& fee) {
        spend(this, fee, {.on = "accept_friend_challenge", .type = "entry_fee", .where = "friends"})
            .then(this,
                  [this, fee] {
                      tell("accepted");
                      // Set before `dismiss`, for the same reason as when declining.
                      isAnswered = true;
                      // A copy of the pointer, so that the lobby is still at hand after the window
                      // has been dismissed.
                      const FriendLobbyPointer accepted = lobby();
                      dismiss();
                      FriendNotices::instance()->acceptChallengeRequest(accepted, fee.currency);
                  })
            .orTold();
    }
    // Reports the player's answer along with the lobby and the tour. A player without a division
    // is reported with 0.
    void tell(const char* result) const {
        const User& user = player();
        AnalyticsUtils::post("h2h_challenge_received",
                             {{"RESULT", result},
                              {"SENT_BY", lobby()->friendUserId},
                              {"SENT_TO", user.id},
                              {"USER_LOBBY_ID", lobby()->id},
                              {"TOUR_LEVEL", h2HConfigItem->tour},
                              {"GUEST_DIVISION_ID", divisionIdOf(user.leagueUserData).value_or(0)}});
    }

    FriendChallengeLoadData loadData;
    // Set in `beginLoad` and not changed after that.
    std::shared_ptr<const H2HConfigItem> h2HConfigItem;
    // Empty until the friend's summary has come.
    std::optional<int> trophies;
    // In turn: the friend is a celebrity; the invitation needs no putting off; the player has
    // begun a shot.
    bool isFromStar = false, isAnswered = false, isShotBegun = false;
    Ref<Label> nameText, message, trophyVal, later, notCounted;
    Ref<Node> trophyContainer;
    Ref<ProfilePicController> userImage;
};
const ComponentClass<FriendsNotificationController> friendsNotificationClass("FriendsNotificationController");

// The player's own id stands in for the friend's, and the tour is the first in the cached game
// data, which must be there by then.
const ViewExample challengeExample(friendsChallengeModal, [] {
    auto lobby = std::make_shared<FriendMatchLobby>();
    lobby->creatorUserId = getService<UserServiceApi>().getUserId().value_or("");
    lobby->matchConfigId =
        getService<GameDataServiceApi>().getCachedGlobalGameData()->h2hConfig.begin()->second->matchConfigId;
    return ViewData(FriendChallengeLoadData{.friendMatchLobby = lobby});
});

// Shows for a moment which friend has come online, with a button that invites them to a match. It goes when the player
// goes on: there the same button might lead out of something that is paid.
class FriendSubscriptionNotificationController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Null for any other kind of notice as well as for missing data.
        loadData = std::dynamic_pointer_cast<FriendLoginLoadData>(data.shared<NotificationLoadData>());
        if (!loadData) throw std::runtime_error("Nobody has come online");
        const SocialUserInfo& info = loadData->socialUserInfo;
        nameText->setText(translate("notification", "friend-is-onlineNotification", {{"name", info.name}}));
        picture->setUserAndImage(info).ifPossible();
        // Stars take no challenges from this button, and their trophies are hidden, although the
        // label below is still filled.
        challengeButton->setInteractable(!info.celebrity);
        trophiesContainer->setActive(!info.celebrity);
        trophyText->setText(toText(loadData->userSummary.totalTrophies(), NumberFormat::Thousands));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void afterLoad() override {
        UIScreen::afterLoad();
        // Any view that begins to load in the layer of screens closes the notice. It listens only
        // after its own loading is done.
        UIManager::instance()->getUILayer(LayerType::Screen)->onViewBeginLoad.subscribe(this, [this](UIView*) {
            dismiss();
        });
    }
    void didShow() override {
        UIScreen::didShow();
        constexpr Seconds shownFor = 3s;
        // Counted from when the notice shows, so slow loading does not use up its time.
        callLater(this, shownFor, [this] { dismiss(); });
    }
    void destroyed() override {  // the next notice waits for this
        // Done here rather than on a tap or after the time, so every way of closing lets the next
        // notice through. A notice whose loading failed early has no data to resolve.
        if (loadData && loadData->hidePromise) loadData->hidePromise->resolveIfPending();
        UIScreen::destroyed();
    }
    void onChallengeFriend() {
        // On false the notice stays open and no sound is played, for `challengeFriend` has already
        // shown why.
        if (!challengeFriend(loadData->socialUserInfo.userId, loadData->socialUserInfo.name, true)) return;
        GameSoundManager::play(SoundClipTypes::sfx_UI_challengeFriend_Challenge);
        dismiss();
    }
    static void describe(Fields<FriendSubscriptionNotificationController>& f) {
        using C = FriendSubscriptionNotificationController;
        f.inherit<UIScreen>();
        f("nameText", &C::nameText), f("trophyText", &C::trophyText), f("trophiesContainer", &C::trophiesContainer);
        f("picture", &C::picture), f("challengeButton", &C::challengeButton);
        f.method("onChallengeFriend", &C::onChallengeFriend);
    }

private:
    std::shared_ptr<FriendLoginLoadData> loadData;
    Ref<Label> nameText, trophyText;
    Ref<Node> trophiesContainer;
    Ref<ProfilePicController> picture;
    Ref<Button> challengeButton;
};
const ComponentClass<FriendSubscriptionNotificationController> friendLoginClass(
    "FriendSubscriptionNotificationController");

// A made-up friend with 1204 trophies in one tour, passed as the base pointer that `beginLoad`
// expects.
const ViewExample friendLoginExample(friendsNotificationModal, [] {
    auto notice = std::make_shared<FriendLoginLoadData>();
    notice->socialUserInfo = {.userId = "player-2", .name = "Marta K.", .imageUrl = "player-2"};
    notice->userSummary.tourEntries[1] = {.tour = 1, .trophies = 1204};
    return ViewData(std::shared_ptr<NotificationLoadData>(notice));
});

}

}
