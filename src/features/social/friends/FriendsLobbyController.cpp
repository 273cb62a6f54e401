/*
 * Takes two friends from an invitation to their match. beginLoad() and afterLoad() fill the
 * screen, then didShow() asks the server to join, or for a rematch goes straight to follow(). A
 * match leads through follow() and showAccepted() to checkMatchStartReady(), which opens the game
 * mode once the start is known and the animation is over. A failure, including the player's own
 * cancelling, leads through handleFailure() to transitionOut(). Timers and events are not
 * withdrawn when things move on, so they rely on `state` to tell whether they still matter.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/InTime.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/MatchStart.h"
#include "features/matches/MatchServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "features/social/friends/ChallengeFriend.h"
#include "models/GameDataServiceApi.h"
#include "net/commands/RequestException.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

namespace {

// Counted from didShow(), not from the moment the invitation was made.
constexpr Seconds untilCalledOff = 9min;
constexpr std::size_t coursesAtOnce = 2;

// Shows one of the two players.
class FriendsLobbyPlayer final : public Component {
public:
    // Filled from outside: the lobby uses one of these for the player and one for the friend.
    Ref<ProfilePicController> picture;
    Ref<Label> nameText, status, cost;

    static void describe(Fields<FriendsLobbyPlayer>& f) {
        using P = FriendsLobbyPlayer;
        f("picture", &P::picture), f("nameText", &P::nameText), f("status", &P::status), f("cost", &P::cost);
    }
};
const ComponentClass<FriendsLobbyPlayer> friendsLobbyPlayerClass("FriendsLobbyPlayer");

// The lobby where two friends meet before their match. The one who has invited waits here for the other.
class FriendsLobbyController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<FriendsLobbyLoadData>();
        // Checked before anything else, because the rest of the screen dereferences the tour
        // without asking again.
        if (!given || !given->h2hConfigItem)
            throw std::runtime_error("Nobody knows on which tour the friends will play");
        loadData = *given;
        state = State::Waiting;  // also when it comes back because the next screen could not be loaded
        h2hService = &getService<H2HServiceApi>();
        // The start for WAIT_TIME. It is taken while loading, so the time until the screen shows
        // is included.
        initialJoinTime = TimeUtil::now();
        showPlayer(*user->picture, user->nameText, player().id);
        showPlayer(*opponent->picture, opponent->nameText, loadData.opponentUserId);
        // Shown at first as if the friend were no star, and corrected below once their data has
        // come.
        showOwnCost();
        addLoadDependency(inTime(UserInfoManager::instance()
                                     ->getSocialUserInfoData(loadData.opponentUserId)
                                     .then(this, [this](const SocialUserInfo& info) {
                                         isOpponentStar = info.celebrity;
                                         // After acceptance the label is counting down, and a late
                                         // answer must not write over it.
                                         if (state == State::Waiting) showOwnCost();
                                     })));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        const H2HConfigItem& tour = *loadData.h2hConfigItem;
        const bool isRematch = !loadData.rematchMatchId.empty();  // both have said yes
        const std::string where = translate("common", isRematch ? "ready" : "pending");
        user->status->setText(where), opponent->status->setText(where);
        // The friend's side shows the full fee even when the player's own is free.
        opponent->cost->setText(toText(tour.friendChallengeCoinCost, NumberFormat::Thousands));
        tourLogo->setResourceImageDefaultOnFail(tourLogoOf(tour));
        tourLabel->setText(tour.getName());
        statsText->setText(winsAndLosses(loadData.opponentUserId));
        statusLabel->setText(translate("friends", isRematch ? "challenge-accepted" : "challenge-sent"));
        cancelButton->node().setActive(!isRematch);
        // Collects each name once and skips entries without a course. Pine, Lake, Pine becomes
        // Pine, Lake.
        for (auto& course : tour.matchConfig.regulationCourseInfo)
            if (course.configItem && !std::ranges::count(courseNames, course.configItem->getName()))
                courseNames.push_back(course.configItem->getName());
        showNextCourses();
        hear<MatchInvitesReceivedEvent>(
            this, [this](const MatchInvitesReceivedEvent& event) { showWhatFriendDoes(event.matchInvites); });
    }

    void didShow() override {
        UIScreen::didShow();
        // The match of a rematch already exists, so there is nothing to join and no timer to call
        // it off.
        if (!loadData.rematchMatchId.empty()) return follow(loadData.rematchMatchId);
        // The timer keeps running after the friend has joined or the player has cancelled, hence
        // the check of the state. The popup explains the end here because handleFailure() shows
        // none for a cancelled request.
        callLater(this, untilCalledOff, [this] {
            if (state != State::Waiting) return;
            UIManager::instance()->openGenericPopup(translate("friends", "challenge-canceled-title"),
                                                    translate("friends", "challenge-canceled-body"));
            onCancel();
        }).onRealTime();
        // Without a lobby id the player asks for a match on the tour. With one, as passed on by
        // acceptChallengeRequest(), they enter the lobby of the friend who invited.
        auto joined =
            loadData.userLobbyId.empty()
                ? h2hService->joinMatch(loadData.h2hConfigItem, loadData.currencyType, loadData.usingMasteryPin)
                : h2hService->joinMatchByUserLobbyId(loadData.h2hConfigItem, loadData.userLobbyId,
                                                     loadData.currencyType, loadData.usingMasteryPin);
        // This promise also brings the outcome of cancelMatch(): a cancelled request ends up in
        // handleFailure().
        joined.then(this, [this](const std::shared_ptr<const MatchInfo>& match) { follow(match->id); })
            .catchError(this, [this](const Failure& failure) { handleFailure(failure); });
    }

    void onCancel() {
        // A second press, or the timer after a press, must not cancel again.
        if (state != State::Waiting) return;
        // The screen stays until the server answers. If the match came about first, follow() still
        // goes on to it.
        state = State::CallingOff;
        tellResult("Host Cancelled");
        cancelButton->setInteractable(false);
        h2hService->cancelMatch();
    }

    Promise<> onBackButton() override {
        // Does not leave at once. It notes that the player wants to go back, and transitionOut()
        // acts on that when the cancelling is answered. In the other states the button does
        // nothing.
        if (state == State::Waiting) goesBack = true, onCancel();
        return Promise<>::resolved();
    }

    void beginUnload(const ViewPromise& unloadPromise) override {
        // checkMatchStartReady() and transitionOut() have set Left before they move on, so this
        // runs only when the screen is unloaded some other way.
        if (std::exchange(state, State::Left) != State::Left) leaveWayToMatch();
        UIScreen::beginUnload(unloadPromise);
    }

    static void describe(Fields<FriendsLobbyController>& f) {
        using Screen = FriendsLobbyController;
        f.inherit<UIScreen>();
        f("user", &Screen::user), f("opponent", &Screen::opponent);
        f("statusLabel", &Screen::statusLabel), f("prizeValue", &Screen::prizeValue),
            f("prizePart", &Screen::prizePart);
        f("tourLabel", &Screen::tourLabel), f("coursesLabel", &Screen::coursesLabel),
            f("statsText", &Screen::statsText);
        f("tourLogo", &Screen::tourLogo), f("cancelButton", &Screen::cancelButton);
        f.method("onCancel", &Screen::onCancel);
    }

private:
    // Only `Waiting` can be called off. The server's answer decides how it goes on.
    enum class State { Waiting, CallingOff, Accepted, Left };

    // --- who waits, and for what
    // A star's invitation is free, but not another match after it.
    int ownCost() const {
        // With a fee of 500, a star's invitation costs 0 and the rematch after it 500. Against
        // anybody else it is 500 both times.
        return isOpponentStar && loadData.rematchMatchId.empty() ? 0 : loadData.h2hConfigItem->friendChallengeCoinCost;
    }
    void showOwnCost() { user->cost->setText(toText(ownCost(), NumberFormat::Thousands)); }

    // Shows the tour's courses two at a time, in turn.
    void showNextCourses() {
        constexpr Seconds each = 4s;
        std::string shown;
        // The index goes on from call to call. Five courses appear as A and B, then C and D, then
        // E alone, and then A and B again.
        for (std::size_t i = 0; i < coursesAtOnce && courseIndex < courseNames.size(); ++i)
            shown += (i ? ", " : "") + courseNames[courseIndex++];
        if (courseIndex >= courseNames.size()) courseIndex = 0;
        coursesLabel->setText(shown);
        // Two courses or fewer fit at once, so no timer is needed.
        if (courseNames.size() > coursesAtOnce) callLater(this, each, [this] { showNextCourses(); }).onRealTime();
    }

    void showWhatFriendDoes(const UserLobbies& lobbies) {
        for (auto& lobby : lobbies) {
            // Null when nothing is known about what the friend is doing.
            const std::string* does = lobby->gameStates.get(loadData.opponentUserId);
            // Passes over other lobbies, those still marked as new, and news that comes after the
            // waiting has ended.
            if (lobby->id != loadData.userLobbyId || lobby->isNew || state != State::Waiting) continue;
            if (!lobby->matchTokens.empty()) user->status->setText(translate("common", "ready"));
            if (!does) continue;
            // The word is one like those gameState() gives: "in-h2h" looks up "challenge-in-h2h".
            opponent->status->setText(translate("friends", "challenge-" + *does));
            statusLabel->setText(translate("friends", "challenge-in-a-match"));
        }
    }

    // --- to the match
    // The match exists, so both players have joined. If its start is not heard of in time, the game mode is opened all
    // the same: it waits for the start, and knows a way out when none comes.
    void follow(const std::string& matchId) {
        constexpr Seconds startTakes = 8s;
        showAccepted();
        // Eight seconds without news count as a start. If the start was heard earlier, the screen
        // is already Left and the late call returns at once.
        callLater(this, startTakes, [this] {
            matchStarted = true;
            checkMatchStartReady();
        }).onRealTime();
        hear<MatchSessionUpdatedEvent>(this, [this, matchId](const MatchSessionUpdatedEvent& event) {
            // Sessions of other matches are ignored, and so are updates of this one whose log
            // holds no start yet.
            if (event.matchSession->matchInfo->id != matchId || !event.matchSession->log.last<MatchStartedEvent>())
                return;
            matchStarted = true;
            checkMatchStartReady();
        });
    }

    // Shows how both entry fees run together into the purse.
    void showAccepted() {
        static constexpr Seconds counting = 1s, all = 2s;
        // Set first, because it ends Waiting: the cancel button, the timer that calls off and news
        // about the friend have no effect from here on.
        state = State::Accepted;
        tellResult("Guest Accepted");
        for (auto* player : {&user, &opponent}) (*player)->status->setText(translate("common", "ready"));
        statusLabel->setText(translate("friends", "challenge-accepted"));
        GameSoundManager::play(SoundClipTypes::sfx_UI_FriendsChallengeAccepted);
        cancelButton->node().setActive(false);
        // The purse is worked out from the full fee and not from ownCost(). At 500 each the labels
        // run from 500 to 0 and the purse from 0 to 1000; with a star the player's label starts at
        // 0, but the purse still reaches 1000.
        const int cost = loadData.h2hConfigItem->friendChallengeCoinCost;
        const std::string figure = "{0}";
        UIUtil::tweenBetweenValues(ownCost(), 0, counting, *user->cost, figure);
        UIUtil::tweenBetweenValues(cost, 0, counting, *opponent->cost, figure);
        callLater(this, counting, [this, cost, figure] {
            GameSoundManager::play(SoundClipTypes::UI_BagCashCoinsRollup);
            // Written before the part becomes visible, so no earlier text shows before the count
            // begins.
            prizeValue->setText("0");
            prizePart->setActive(true);
            UIUtil::tweenBetweenValues(0, 2 * cost, counting, *prizeValue, figure);
        }).onRealTime();
        // Two counts of one second: first the fees run down, then the purse fills.
        callLater(this, all, [this] {
            animationsComplete = true;
            checkMatchStartReady();
        }).onRealTime();
    }

    void checkMatchStartReady() {
        // Called by the start event, by the eight-second timer and by the end of the animation;
        // the last condition to be met goes through. A start heard after 0.5 s waits for the
        // animation until 2 s, one heard after 5 s goes on at once, and without any it is 8 s.
        if (!matchStarted || !animationsComplete || state == State::Left) return;
        if (!h2hService->getCurrentMatchSession()) return transitionOut();  // the match ended before it began
        // Set before the game mode loads, so that beginUnload() does not call leaveWayToMatch() on
        // a player who is on the way there.
        state = State::Left;
        if (layer) layer->removeLastViewFromHistory();  // so that nobody comes back here
        tellMatchStart(*loadData.h2hConfigItem);
        FlowManager::instance()->loadGameMode(h2hSimultaneousGameMode);
    }

    // --- leaving
    void handleFailure(const Failure& failure) {
        const auto* refused = failure.as<ServiceApiException>();
        // A failure that is not a ServiceApiException has no code and falls to the last branch,
        // with the general popup.
        const std::string code = refused ? refused->errorCode : "";
        auto* interface = UIManager::instance();
        const char* event = "start-h2h-failed";
        // No popup here: the player has cancelled, or the nine-minute timer has already shown its
        // own.
        if (code == "CANCELLED_MATCH_REQUEST") {
            event = "start-h2h-cancelled";
        } else if (code == "REJECTED_MATCH_REQUEST") {
            event = "friend-match-rejected";
            tellResult("Guest Declined");
            // The server rejects the request in the same way for different reasons, so the match
            // service is asked whether the friend declined.
            const bool isDeclined = getService<MatchServiceApi>().isDeclined(loadData.userLobbyId);
            interface->openGenericPopup(
                translate("friends", "challenge-canceled-title"),
                translate("friends", isDeclined ? "challenge-declined-body" : "challenge-canceled-body"));
        } else {
            interface->openGenericPopup(translate("common", "sorry"), translate("game", "alert.unable-create"));
        }
        AnalyticsUtils::post(event, {{"MODE", "h2h"}});
        transitionOut();
    }

    void transitionOut() {
        // Makes a second call harmless, and keeps beginUnload() from handling the departure again.
        if (std::exchange(state, State::Left) == State::Left) return;
        // Going back needs an earlier view in the history. With only this one there, the back
        // button leads to the friends' screen, like the other ways out.
        if (goesBack && layer && layer->getHistoryCount() > 1)
            layer->goBack();
        else
            FlowManager::instance()->loadFrontEndScreen(friendsScreen).orTold();
    }

    void tellResult(const char* status) const {
        // After 130 seconds, for example, 10 is sent.
        const auto waited = std::chrono::duration_cast<std::chrono::seconds>(TimeUtil::now() - initialJoinTime);
        AnalyticsUtils::post("h2h_challenge_result", {{"USER_LOBBY_ID", loadData.userLobbyId},
                                                      {"CHALLENGE_STATUS", status},
                                                      {"WAIT_TIME", int(waited.count() % 60)}});  // without the minutes
    }

    FriendsLobbyLoadData loadData;
    // Borrowed from the service locator and set in beginLoad(), so it must not be used before
    // that.
    H2HServiceApi* h2hService = nullptr;
    std::vector<std::string> courseNames;
    // The next name to show. It returns to 0 after the last, so it stays within `courseNames`.
    std::size_t courseIndex = 0;
    Instant initialJoinTime{};
    State state = State::Waiting;
    // `matchStarted` and `animationsComplete` must both be true before the match opens. `goesBack`
    // only chooses where transitionOut() leads.
    bool isOpponentStar = false, matchStarted = false, animationsComplete = false, goesBack = false;

    Ref<FriendsLobbyPlayer> user, opponent;
    Ref<Label> statusLabel, prizeValue, tourLabel, coursesLabel, statsText;
    Ref<Node> prizePart;
    Ref<WebImage> tourLogo;
    Ref<Button> cancelButton;
};
const ComponentClass<FriendsLobbyController> friendsLobbyClass("FriendsLobbyController");

// The filled rematch id sends the example down the branch that neither joins a match nor starts
// the timer for calling off. It needs cached game data with at least one tour, and the player's
// own id stands in for the friend's.
const ViewExample lobbyExample(friendsLobbyScreen, [] {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    return ViewData(FriendsLobbyLoadData{.h2hConfigItem = gameData->h2hConfig.begin()->second,
                                         .opponentUserId = getService<UserServiceApi>().getUserId().value_or(""),
                                         .rematchMatchId = "an example",
                                         .userLobbyId = {}});
});

}

}
