#include "features/social/friends/FriendsLobbyController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/MatchStart.h"
#include "features/social/UserInfoManager.h"
#include "features/social/friends/ChallengeFriend.h"
#include "models/GameDataServiceApi.h"
#include "net/commands/RequestException.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<FriendsLobbyController> friendsLobbyClass("FriendsLobbyController");
static const ComponentClass<FriendsLobbyPlayer> friendsLobbyPlayerClass("FriendsLobbyPlayer");

static const ViewExample lobbyExample(friendsLobbyScreen, [] {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    return ViewData(FriendsLobbyLoadData{.h2hConfigItem = gameData->h2hConfig.begin()->second,
                                         .opponentUserId = getService<UserServiceApi>().getUserId().value_or(""),
                                         .rematchMatchId = "an example",
                                         .userLobbyId = {}});
});

static constexpr Seconds untilCalledOff = 9min;
static constexpr std::size_t coursesAtOnce = 2;

void FriendsLobbyPlayer::describe(Fields<FriendsLobbyPlayer>& f) {
    using P = FriendsLobbyPlayer;
    f("picture", &P::picture), f("nameText", &P::nameText), f("status", &P::status), f("cost", &P::cost);
}
void FriendsLobbyPlayer::show(const SocialUserInfo& info, const std::string& where) {
    picture->setUserAndImage(info).ifPossible();
    nameText->setText(info.name);
    status->setText(where);
}

void FriendsLobbyController::describe(Fields<FriendsLobbyController>& f) {
    using Screen = FriendsLobbyController;
    f.inherit<UIScreen>();
    f("user", &Screen::user), f("opponent", &Screen::opponent);
    f("statusLabel", &Screen::statusLabel), f("prizeValue", &Screen::prizeValue), f("prizePart", &Screen::prizePart);
    f("tourLabel", &Screen::tourLabel), f("coursesLabel", &Screen::coursesLabel), f("statsText", &Screen::statsText);
    f("tourLogo", &Screen::tourLogo), f("cancelButton", &Screen::cancelButton);
    f.method("onCancel", &Screen::onCancel);
}

// A player whose name cannot be fetched is shown as "A GOLFER", so the lobby opens in any case.
void FriendsLobbyController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    const auto* given = data.as<FriendsLobbyLoadData>();
    if (!given || !given->h2hConfigItem) throw std::runtime_error("Nobody knows on which tour the friends will play");
    loadData = *given;
    h2hService = &getService<H2HServiceApi>();
    initialJoinTime = TimeUtil::now();
    const auto fetch = [this](const std::string& id, SocialUserInfo& info) {
        addLoadDependency(UserInfoManager::instance()->getSocialUserInfoData(id).then(
            this, [&info](const SocialUserInfo& found) { info = found; }));
    };
    fetch(player().id, socialUserInfo), fetch(loadData.opponentUserId, opponentSocialUserInfo);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// --- who waits, and for what

// A star's invitation is free, but not another match after it.
int FriendsLobbyController::costOf(const SocialUserInfo& info) const {
    return info.celebrity && loadData.rematchMatchId.empty() ? 0 : loadData.h2hConfigItem->friendChallengeCoinCost;
}

void FriendsLobbyController::afterLoad() {
    UIScreen::afterLoad();
    const H2HConfigItem& tour = *loadData.h2hConfigItem;
    user->show(socialUserInfo, translate("common", "pending"));
    opponent->show(opponentSocialUserInfo, translate("common", "pending"));
    user->cost->setText(toText(costOf(opponentSocialUserInfo), NumberFormat::Thousands));
    opponent->cost->setText(toText(tour.friendChallengeCoinCost, NumberFormat::Thousands));
    (void)tourLogo->setResourceImageDefaultOnFail(tourLogoOf(tour));
    tourLabel->setText(tour.getName());
    statsText->setText(winsAndLosses(loadData.opponentUserId));
    statusLabel->setText(translate("friends", "challenge-sent"));
    for (auto& course : tour.matchConfig.regulationCourseInfo)
        if (course.configItem && !std::ranges::count(courseNames, course.configItem->getName()))
            courseNames.push_back(course.configItem->getName());
    showNextCourses();
    hear<MatchInvitesReceivedEvent>(
        this, [this](const MatchInvitesReceivedEvent& event) { showWhatFriendDoes(event.matchInvites); });
}

// Shows the tour's courses two at a time, in turn.
void FriendsLobbyController::showNextCourses() {
    constexpr Seconds each = 4s;
    std::string shown;
    for (std::size_t i = 0; i < coursesAtOnce && courseIndex < courseNames.size(); ++i)
        shown += (i ? ", " : "") + courseNames[courseIndex++];
    if (courseIndex >= courseNames.size()) courseIndex = 0;
    coursesLabel->setText(shown);
    if (courseNames.size() > coursesAtOnce) callLater(this, each, [this] { showNextCourses(); }).onRealTime();
}

void FriendsLobbyController::showWhatFriendDoes(const UserLobbies& lobbies) {
    for (auto& lobby : lobbies) {
        const std::string* does = lobby->gameStates.get(loadData.opponentUserId);
        if (lobby->id != loadData.userLobbyId || lobby->isNew || state != State::Waiting) continue;
        if (!lobby->matchTokens.empty()) user->status->setText(translate("common", "ready"));
        if (!does) continue;
        opponent->status->setText(translate("friends", "challenge-" + *does));
        statusLabel->setText(translate("friends", "challenge-in-a-match"));
    }
}

// --- to the match

void FriendsLobbyController::didShow() {
    UIScreen::didShow();
    if (!loadData.rematchMatchId.empty()) return follow(loadData.rematchMatchId);
    callLater(this, untilCalledOff, [this] {
        if (state != State::Waiting) return;
        UIManager::instance()->openGenericPopup(translate("friends", "challenge-canceled-title"),
                                                translate("friends", "challenge-canceled-body"));
        onCancel();
    }).onRealTime();
    auto joined = loadData.userLobbyId.empty()
                      ? h2hService->joinMatch(loadData.h2hConfigItem, loadData.currencyType, loadData.usingMasteryPin)
                      : h2hService->joinMatchByUserLobbyId(loadData.h2hConfigItem, loadData.userLobbyId,
                                                           loadData.currencyType, loadData.usingMasteryPin);
    joined.then(this, [this](const std::shared_ptr<const MatchInfo>& match) { follow(match->id); })
        .catchError(this, [this](const Failure& failure) { handleFailure(failure); });
}

// The match exists, so both players have joined. If its start is not heard of in time, the game mode is opened all the
// same: it waits for the start, and knows a way out when none comes.
void FriendsLobbyController::follow(const std::string& matchId) {
    constexpr Seconds startTakes = 8s;
    showAccepted();
    callLater(this, startTakes, [this] {
        matchStarted = true;
        checkMatchStartReady();
    }).onRealTime();
    hear<MatchSessionUpdatedEvent>(this, [this, matchId](const MatchSessionUpdatedEvent& event) {
        if (event.matchSession->matchInfo->id != matchId || !event.matchSession->log.last<MatchStartedEvent>()) return;
        matchStarted = true;
        checkMatchStartReady();
    });
}

// Shows how both entry fees run together into the purse.
void FriendsLobbyController::showAccepted() {
    static constexpr Seconds counting = 1s, all = 2s;
    state = State::Accepted;
    tellResult("Guest Accepted");
    for (auto* player : {&user, &opponent}) (*player)->status->setText(translate("common", "ready"));
    statusLabel->setText(translate("friends", "challenge-accepted"));
    GameSoundManager::play(SoundClipTypes::sfx_UI_FriendsChallengeAccepted);
    cancelButton->node().setActive(false);
    const int cost = loadData.h2hConfigItem->friendChallengeCoinCost;
    const std::string figure = "{0}";
    UIUtil::tweenBetweenValues(costOf(opponentSocialUserInfo), 0, counting, *user->cost, figure);
    UIUtil::tweenBetweenValues(cost, 0, counting, *opponent->cost, figure);
    callLater(this, counting, [this, cost, figure] {
        GameSoundManager::play(SoundClipTypes::UI_BagCashCoinsRollup);
        prizeValue->setText("0");
        prizePart->setActive(true);
        UIUtil::tweenBetweenValues(0, 2 * cost, counting, *prizeValue, figure);
    }).onRealTime();
    callLater(this, all, [this] {
        animationsComplete = true;
        checkMatchStartReady();
    }).onRealTime();
}

void FriendsLobbyController::checkMatchStartReady() {
    if (!matchStarted || !animationsComplete || state == State::Left) return;
    if (!h2hService->getCurrentMatchSession()) return transitionOut();  // the match ended before it began
    state = State::Left;
    if (layer) layer->removeLastViewFromHistory();  // so that nobody comes back here
    tellMatchStart(*loadData.h2hConfigItem);
    FlowManager::instance()->loadGameMode(h2hSimultaneousGameMode);
}

// --- leaving

void FriendsLobbyController::onCancel() {
    if (state != State::Waiting) return;
    state = State::CallingOff;
    tellResult("Host Cancelled");
    cancelButton->setInteractable(false);
    h2hService->cancelMatch();
}

Promise<> FriendsLobbyController::onBackButton() {
    if (state == State::Waiting) goesBack = true, onCancel();
    return Promise<>::resolved();
}

void FriendsLobbyController::handleFailure(const Failure& failure) {
    const auto* refused = failure.as<ServiceApiException>();
    const std::string code = refused ? refused->errorCode : "";
    auto* interface = UIManager::instance();
    const char* event = "start-h2h-failed";
    if (code == "CANCELLED_MATCH_REQUEST") {
        event = "start-h2h-cancelled";
    } else if (code == "REJECTED_MATCH_REQUEST") {
        event = "friend-match-rejected";
        tellResult("Guest Declined");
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

void FriendsLobbyController::transitionOut() {
    if (std::exchange(state, State::Left) == State::Left) return;
    if (goesBack && layer && layer->getHistoryCount() > 1)
        layer->goBack();
    else
        FlowManager::instance()->loadFrontEndScreen(friendsScreen).orTold();
}

void FriendsLobbyController::tellResult(const char* status) const {
    const auto waited = std::chrono::duration_cast<std::chrono::seconds>(TimeUtil::now() - initialJoinTime);
    AnalyticsUtils::post("h2h_challenge_result", {{"USER_LOBBY_ID", loadData.userLobbyId},
                                                  {"CHALLENGE_STATUS", status},
                                                  {"WAIT_TIME", int(waited.count() % 60)}});  // without the minutes
}

}
