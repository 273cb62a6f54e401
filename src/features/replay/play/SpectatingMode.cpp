/*
 * Plays a round that is still going on, from two lists that WatchedRound fills: the actions of the
 * round and its shots. Loading waits in awaitRound until the present hole is known; after that
 * update runs each frame, first playRound, which performs at most one due action, then playShots,
 * which keeps one shot going or begins the newest. Both depend on holeState: while a hole is
 * Coming neither moves, and once it is Over only the actions go on. As soon as isLeaving is set,
 * update does nothing more, so the ways out end the running shot themselves.
 */
#include "features/replay/play/SpectatingMode.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/battles/BattleScreens.h"
#include "features/replay/SpectatorServiceApi.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "models/User.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/ui/DecrementController.h"
#include "ui/modals/GenericModalData.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

constexpr double patienceWithStream = 20;  // seconds, until the watcher is told that nothing comes
constexpr double backlog = 0.7;            // seconds without news of the round, after which all of its past is here
constexpr double mostBehind = 7;           // seconds that a shot waits for the one before it

}

void SpectatingMode::describe(Fields<SpectatingMode>& f) {
    f.inherit<RecordedShotMode>();
    f("flagIcon", &SpectatingMode::flagIcon), f("decrementController", &SpectatingMode::decrementController);
    f("userProfile", &SpectatingMode::userProfile), f("userName", &SpectatingMode::userName);
    f.method("onReplayUIExit", &SpectatingMode::onReplayUIExit);
}

// --- comes and goes

void SpectatingMode::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    // A packet that starts a round makes WatchedRound create new data, so a changed pointer means
    // a new round. The three counters point into the old lists and must go back to 0. Only a round
    // that replaces another sets isBehind; for the first one awaitRound finds the place to begin.
    hear<SpectatorStreamPacketEvent>(this, [this](const SpectatorStreamPacketEvent& event) {
        const auto before = watched.data();
        watched.take(event.packet, lastPacketAt = world().time.real);
        if (watched.data() == before) return;
        nextAction = heardActions = nextShot = 0;
        isBehind = before != nullptr;
    });
    // A reset of some other stream is passed over, and so is one that comes while there is no
    // golfer yet.
    hear<SpectatorStreamResetEvent>(this, [this](const SpectatorStreamResetEvent& event) {
        if (event.streamId == streamId && golfer) handleReset();
    });
    // Started only after both listeners are in place, so that no packet is missed once the stream
    // is asked for.
    startRoutine(awaitRound(loadPromise, data, restoreState));
}

// Takes its arguments by value: the routine goes on over many frames, when the references given to
// beginLoad may no longer hold.
Routine SpectatingMode::awaitRound(ViewPromise loadPromise, ViewData data, ViewData restoreState) {
    const double end = world().time.real + patienceWithStream;
    // The former stream is left before the new one is asked for. The time this takes counts
    // towards the 20 seconds, since end is already set.
    const auto left =
        getService<SpectatorServiceApi>().unsubscribeStream().then([](const std::string&) {}).ifPossible();
    co_await left;
    const Promise<std::string> subscribed = subscribe();
    subscribed.then(this, [this](const std::string& id) { streamId = id; }).orTold();
    while (world().time.real < end && !subscribed.isRejected() && !isPresentKnown()) co_await nextFrame();
    if (subscribed.isRejected() || !isPresentKnown()) {
        tellNothing();
        loadPromise.rejectIfPending(NonFatalException("There is nothing to watch"));
        co_return;
    }
    detail::attempt(loadPromise, [&] {
        const std::size_t begin = *presentPlace();
        // The action at begin is used up by choosePlace, so playing starts with the next: if the
        // hole began with action 4, nextAction is 5. choosePlace comes before the base class
        // loads, because it puts the hole into GolfGameSettings.
        nextAction = begin + 1;
        choosePlace(*watched.data()->gameActions[begin]);
        RecordedShotMode::beginLoad(loadPromise, data, restoreState);
    });
}

// Whether all has come that has happened so far. As long as more of the round comes at once, it has not.
bool SpectatingMode::isPresentKnown() const {
    // Each packet of actions starts the wait anew. If the last one came at 10.0, the present is
    // not yet known at 10.5, but it is at 10.8, provided that presentPlace has a value. Callers
    // may dereference presentPlace after a true answer.
    const auto last = watched.lastActionAt();
    return watched.data() && presentPlace() && (!last || world().time.real - *last > backlog);
}

void SpectatingMode::tellNothing() {
    auto* flow = FlowManager::instance();
    flow->loadFrontEndScreen(mainMenuScreen).ifPossible().then(flow, [] {
        UIManager::instance()->openGenericPopup(translate("common", "sorry"), translate("replay", "watch.nothing"));
    });
}

void SpectatingMode::createGameStates() {
    RecordedShotMode::createGameStates();
    betweenShots = gameStateMgr->createGameState<ReplayPlaybackState>(this);
    holeLoading = makeLoadingState();
}
Ref<GameModeLoadingState> SpectatingMode::makeLoadingState() {
    return gameStateMgr->createGameState<GameModeLoadingState>(this);
}

void SpectatingMode::afterLoad() {
    RecordedShotMode::afterLoad();
    // Moves holeState from Coming to InPlay, without which playRound and playShots would stay
    // idle.
    reset();
    showPlayer();
    raiseReadyToShow();
}

void SpectatingMode::showPlayer() {
    UserInfoManager::instance()
        ->getSocialUserInfoData(round()->userId)
        .then(this,
              [this](const SocialUserInfo& player) {
                  userName->setText(player.name);
                  userProfile->setUserAndImage(player).ifPossible();
              })
        .ifPossible();
}

void SpectatingMode::leave() {
    isLeaving = true;
    // Leaving must also work when the service no longer exists, so it is looked up with a null
    // check.
    if (auto* streams = serviceIfAny<SpectatorServiceApi>()) streams->unsubscribeStream().ifPossible();
    RecordedShotMode::leave();
}

void SpectatingMode::exitMode() {
    isLeaving = true;
    if (auto* flow = FlowManager::instance())
        flow->loadFrontEndScreen(mainMenuScreen, battleStageLoadingScreen).orTold();
}

Promise<> SpectatingMode::onBackButton() { return Promise<>::resolved(); }

Promise<bool> SpectatingMode::askToStop() {
    // False also comes back at once, without a question, if the watcher is already being led home
    // or a question is still open. It does not prove that somebody answered no.
    if (isLeaving || std::exchange(isAsked, true)) return Promise<bool>::resolved(false);
    auto question = std::make_shared<GenericModalData>(translate("common", "alert"), translate("replay", "watch.leave"),
                                                       true, SoundClipTypes::popupEnterNegative);
    question->addButton("NO", translate("common", "no"));
    question->addButton("YES", translate("common", "yes"));
    // A window closed without an answer gives an empty optional, which is not equal to YES, so the
    // watcher stays.
    return ask(question).then(this, [this](const std::optional<std::string>& answer) {
        isAsked = false;
        if (answer == "YES") exitMode();
        return answer == "YES";
    });
}

// The player has begun another round, or is gone. A watcher who wants to go on sees the new round, if there is one.
void SpectatingMode::handleReset() {
    // The shot ends before the question is put. The hole becomes Over, so no other shot of it
    // begins while the watcher decides.
    stopShots();
    askToStop().then(this, [this](bool stops) {
        // On yes, exitMode has already run. The second check covers a watcher who was led away by
        // other means while the question was open.
        if (stops || isLeaving) return;
        subscribe()
            .then(this, [this](const std::string& id) { streamId = id; })
            .catchError(this, [this](const Failure&) { thankAndLeave(0s); });
    });
}

void SpectatingMode::thankAndLeave(Seconds after) {
    constexpr float readingTime = 2;  // seconds
    // The exchange lets only the first call through, so a second one neither shows another message
    // nor goes home twice. giveUp uses the same guard.
    if (std::exchange(isLeaving, true)) return;
    stopShots();
    const auto thanks = std::make_shared<NotificationLoadData>(std::nullopt, translate("replay", "watch.thanks"),
                                                               float(after.count()), readingTime);
    UIManager::instance()->showNotification(thanks).ifPossible().then(this, [this] { exitMode(); });
}

void SpectatingMode::giveUp() {
    if (std::exchange(isLeaving, true)) return;
    stopShots();
    tellNothing();
}

// --- between the shots

ReplayShotData SpectatingMode::ownPresent() {
    // Begins with what the player had at the start of the round; then the newest shot that can be
    // shown replaces all of it. If there are three shots and the third has not started yet, the
    // record of the second is taken.
    const ReplayGameData& begin = *round();
    ReplayShotData present;
    present.inventory = begin.inventory, present.maxTrophyCount = begin.maxTrophyCount;
    present.startingBallId = begin.startingBallId, present.startingPinIds = begin.startingPinIds;
    for (auto& shot : shots())
        if (shot.canBeShown()) present = *shot.record;
    // Reached without clubs if the round's start named none and no shot can be shown yet. Callers
    // must expect the exception.
    if (!present.inventory || present.inventory->bags.empty()) throw NonFatalException("Nobody plays without clubs");
    own(present);
    return present;
}

void SpectatingMode::reset() {
    holeState = HoleState::InPlay;
    placeFlag();
    // The ball stays hidden between a fresh hole and its first shot.
    golfer->ball->node().setActive(false);
    setFlagVisibility(nullptr);
    betweenShots->setGolfer(*golfer);
    gameStateMgr->setGameState(*betweenShots);
}

void SpectatingMode::bringHole() {
    stopShots();
    // Set after stopShots, which would otherwise leave the hole as Over. Coming holds back actions
    // and shots until reset is called.
    holeState = HoleState::Coming;
    gameStateMgr->setGameState(*holeLoading);
    loadHole();
}

void SpectatingMode::stopShots() {
    // The flag is cleared before endShot, so a shot is ended once however often this is called. A
    // hole that is still Coming stays so.
    if (std::exchange(isShotOn, false)) endShot();
    if (holeState == HoleState::InPlay) holeState = HoleState::Over;
}

void SpectatingMode::update() {
    if (!golfer || isLeaving || !watched.data()) return;
    // Actions come before shots, so that one which ends the hole takes effect before playShots
    // could begin another shot in the same frame.
    playRound();
    playShots();
    flagIcon->setActive((isBeforeStroke() && !golfer->isPutting()) || isIn(*ballFlightState));
}

bool SpectatingMode::isBeforeStroke() const { return isIn(*aimSwingState) || isIn(*puttingState); }

void SpectatingMode::playRound() {
    const auto& all = watched.data()->gameActions;
    // The clock hears of the newest action only when the number has changed. The list only grows
    // and the counter is 0 for a new round, so a change means that back() exists.
    if (std::exchange(heardActions, all.size()) != all.size()) clock.heard(all.back()->time, world().time.real);
    if (holeState == HoleState::Coming || nextAction >= all.size()) return;
    if (isBehind) {
        if (!isPresentKnown()) return;
        // Here the present place itself is still to be performed, unlike after loading. If it is
        // action 6, then 0 to 5 are skipped and 6 is the next one shown.
        nextAction = *presentPlace();
        isBehind = false;
    }
    const std::shared_ptr<ReplayGameAction> action = all[nextAction];
    const float late = secondsLate(*action);
    const bool isBallOnItsWay = isShotOn && presentShot()->shotReplayData;  // else the player has given the shot up
    // With the clock at 33, an action of time 30 is 3 seconds late. It is performed now, unless
    // the ball is still on its way and the action waits for it; then it is held until it is 7
    // seconds late.
    if (late <= 0 || (isBallOnItsWay && late < mostBehind && waitsForBall(*action))) return;
    // Counted before it is performed, so that an action which throws is not tried again in every
    // frame.
    ++nextAction;
    actions.perform(*action);
}

// --- one shot after the other

void SpectatingMode::playShots() {
    if (!isHoleInPlay() || isLeaving) return;
    if (isShotOn && !playOn()) {
        isShotOn = false;
        endShot();
    }
    std::vector<std::size_t> waiting;
    const auto& all = watched.shots();
    for (std::size_t i = nextShot; i < all.size(); ++i)
        if (watches(*all[i].record) && all[i].canBeShown()) waiting.push_back(i);
    if (waiting.empty()) return;
    // One waiting shot lets the running one finish, unless it began more than 7 seconds ago. A
    // second waiting shot makes the watcher late at once, and the running shot gives way.
    const bool isLate = waiting.size() > 1 || world().time.real - all[waiting.back()].beganAt > mostBehind;
    if (isShotOn && !isLate) return;
    // Everything before the newest is given up. With 3 and 5 waiting, 5 is shown and nextShot
    // becomes 6, so 3 is never seen, nor is 4 if it becomes showable later.
    nextShot = waiting.back() + 1;
    // Passes a copy, because the list may grow or be replaced when packets come, and a reference
    // into it would then dangle.
    begin(WatchedRound::Shot(all[waiting.back()]));
}

void SpectatingMode::begin(const WatchedRound::Shot& shot) {
    const ReplayShotData& record = *shot.record;
    // The flight may not have come yet. Then the ball starts from the setup's position, which
    // canBeShown has made sure of.
    const auto start = record.shotReplayData ? record.shotReplayData->getFirstSnapshot() : nullptr;
    isShotOn = true;
    if (record.courseConfig) GolfGameSettings::instance()->startingPin = record.courseConfig->pin;
    own(record);
    show(shot.record, start ? start->position : record.shotSetupData->startingPosition);
    shotBegins(record);
    follow();
}

// After the first shot, the message is made here, so that it is in the watcher's own language.
void SpectatingMode::beforeMessage(const PreShotMessage& message) {
    preAimState->skipUI = playback->secondsLate() > tooLateToRead;
    if (shotNumber > 0) return determinePreAimStateMessage(shotNumber);
    preAimState->preShotMessage().messageType = message.messageType;
    preAimState->preShotMessage().holdTime = message.holdTime;
}

// --- what the player plays with

void SpectatingMode::performOwn(const ReplayUserAction& action) {
    // Other kinds of action are ignored here. An override has to call this one to keep the
    // decrement display.
    if (const auto* used = dynamic_cast<const DecrementController::DecrementControllerEvent*>(&action))
        decrementController->showDecrement(used->showingPins, used->showBallDecrement);
}
void SpectatingMode::handleNewBall(const SelectedGamePlayBallEvent& event) {
    if (event.inventoryBall) decrementController->setBallInventoryItem(*event.inventoryBall);
}
void SpectatingMode::handleNewPins(const SelectedGamePlayPinEvent& event) {
    if (event.selectedInventoryPins) decrementController->setPinInventoryItems(*event.selectedInventoryPins);
}

// --- how it ended

void SpectatingMode::handleOnBallStopped(Golfer& player) {
    // toldOfShot reads the present shot without a check, so the test for one must come first. It
    // may still return null, if the player was told nothing of that kind.
    if (&player == golfer.get() && presentShot())
        raiseShotResultsComplete(*player.ball, determineHoleResult(shotNumber), toldOfShot<GIRData>(), shotNumber);
}

}
