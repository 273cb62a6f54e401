/*
 * Runs a match on top of the general play of a hole. A session is entered first, a hole is chosen
 * for loading, and beginLoad then subscribes to events and starts four routines that look at the
 * match's log or the game's state frame by frame. The player's actions leave through send, whose
 * count of unanswered ones gives limitWaits a reason for more patience. Returned balls come back
 * through the log, and lead from a judged shot to a new attempt at it.
 */
#include "features/matches/MatchMode.h"

#include "account/UserServiceApi.h"
#include "app/ReloadManager.h"
#include "core/CrashManager.h"
#include "core/Failures.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/matches/GhostBalls.h"
#include "features/matches/MatchInfo.h"
#include "features/matches/ShotReport.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/KeepShotButton.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/SwingEvents.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/ui/DecrementController.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/UIManager.h"

namespace Game {

void MatchMode::describe(Fields<MatchMode>& f) {
    f.inherit<HoleGameMode>();
    // Both parts may be absent, so every use of them below tests for null first.
    f.optional("decrementController", &MatchMode::decrementController);
    f.optional("keepShot", &MatchMode::keepShot);
    f.method("onBack", &MatchMode::onBack);
}

// --- the match

void MatchMode::enter(MatchSessionPointer session) {
    // Later code reaches the session and its matchInfo through match() without a test, so a
    // missing one has to stop here.
    if (!session || !session->matchInfo) throw std::runtime_error("There is no match to play");
    matchSession = std::move(session);
}

void MatchMode::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    HoleGameMode::beginLoad(loadPromise, data, restoreState);
    hear<GolfersBallSimCompleteEvent>(this, [this](const auto& event) {
        // The first test keeps an event without a golfer from matching while the local golfer is
        // unset too. Balls of other golfers are ignored.
        if (event.golfer && event.golfer == golfer.get()) handleShotComputed();
    });
    hear<GameUserMatchActionEvent>(this, [this](const auto& event) {
        const auto& told = *event.userMatchActionEvent;
        // Lets through what somebody else did in this match, so that the player's own shots are
        // not handled as an opponent's.
        if (told.matchId == match().matchInfo->id && told.action->userId != match().localUserId)
            handleOthersAction(told.action);
    });
    // The flag starts as false and changes nowhere else, so limitWaits counts no time until a
    // connection has been reported.
    hear<ConnectionStatusEvent>(this, [this](const auto& event) { isConnected = event.connected; });
    startRoutine(awaitFirstEvent());
    startRoutine(tellSilence());
    startRoutine(limitWaits());
    startRoutine(returnBalls());
}

void MatchMode::afterLoad() {
    HoleGameMode::afterLoad();
    isLoaded = true;
}

void MatchMode::leave() {
    // Cleared before the base leaves, so that whatever runs during that already finds the mode not
    // loaded.
    isLoaded = false;
    HoleGameMode::leave();
}

// If no event comes, this asks the server once more to tell all. If still none comes, the player would wait behind a
// picture for good: then the mode is left.
Routine MatchMode::awaitFirstEvent() {
    constexpr double patience = 30;  // seconds, each time
    // Two rounds: 30 seconds, the request, then 30 more, so the alert comes after about a minute.
    for (const bool isLast : {false, true}) {
        const double end = world().time.real + patience;
        while (match().log.events().empty() && world().time.real < end) co_await nextFrame();
        if (!match().log.events().empty()) co_return;
        if (!isLast) getService<MatchServiceApi>().askAgain();
    }
    tell(translate("game", "alert.match-broken")).then(this, [this] { exitMode(); });
}

// The result of a shot stays there until the next state begins, for which the server opens the next shot or the next
// hole. When that takes long, the player reads what the game waits for.
Routine MatchMode::tellSilence() {
    constexpr double patience = 3;  // seconds; after a battle's stage its table takes two
    // The start moves along with the clock in each frame without a finished shot. The difference
    // therefore measures one unbroken stay in a completed state, and an earlier pause does not add
    // to it.
    for (double since = world().time.real;; co_await nextFrame()) {
        const GameState* state = gameStateMgr ? gameStateMgr->getCurrentState() : nullptr;
        const bool isShotOver = state && (state == ballFlightState.get() || dynamic_cast<const TimesUpState*>(state));
        if (!isShotOver || !state->isComplete())
            since = world().time.real;
        else if (world().time.real - since > patience)
            gameStateMgr->setGameState(*waitForShotConfirmationState);
    }
}

// Counts only while there is a connection: what the server has told meanwhile comes with the next one. On a slow line,
// the server may not have heard of the player's last action yet. The first event has a patience of its own.
Routine MatchMode::limitWaits() {
    constexpr float longestFrame = 0.25f;  // seconds: after a longer one, the machine was busy or has slept
    constexpr float onTheWay = 45;         // seconds more for an action that still is
    std::pair<std::array<int, 3>, int> before;
    for (float waited = 0;; co_await nextFrame()) {
        const bool canHear = isConnected && !match().log.events().empty();
        const std::optional<Wait> wait = canHear ? waitsFor() : std::nullopt;
        const std::pair present(wait ? wait->what : std::array<int, 3>(), unanswered);
        // Time begins anew when the awaited thing or the number of unanswered actions changes.
        // Without a wait the exchange is skipped, so before keeps the last real one. One frame
        // adds at most 0.25 seconds, even if it took 10. The comparison with 0 yields 0 or 1: with
        // 15 seconds allowed, one unanswered action makes the limit 60, and three make it no
        // longer.
        if (!wait || std::exchange(before, present) != present)
            waited = 0;
        else if ((waited += std::min(world().time.realDelta, longestFrame)) >
                 wait->atMost + onTheWay * (unanswered > 0))
            break;
    }
    // At this point before equals the wait that ran out, so its first number tells which one it
    // was.
    CrashManager::logNonFatalHandledException(
        NonFatalException("Game and server wait for each other: " + std::to_string(before.first[0])));
    endWait();
}

void MatchMode::endWait() {
    struct NewStarts {  // because of one match
        std::string matchId;
        int count = 0;
    };
    constexpr int mostStarts = 2;
    // The count belongs to the world and not to this mode, which the new start is meant to
    // replace. It is tied to the match's id, so another match begins at 0.
    auto& starts = world().part<NewStarts>();
    if (starts.matchId != match().matchInfo->id) starts = {match().matchInfo->id};
    // The first and second calls start the game anew; the third falls through to the alert and the
    // way out.
    if (++starts.count <= mostStarts) return ReloadManager::reloadNextFrame("The match goes on with a new start");
    tell(translate("game", "alert.match-broken")).then(this, [this] { exitMode(); });
}

Promise<> MatchMode::tell(const std::string& message) {
    auto modal = std::make_shared<GenericModalData>(translate("common", "alert"), message, false,
                                                    SoundClipTypes::popupEnterNegative);
    modal->addButton("OK", inCapitals(translate("common", "ok")));
    // The empty step drops the answer of the dialog, so callers learn only that it is over.
    return ask(modal).then([] {});
}

void MatchMode::createGameStates() {
    HoleGameMode::createGameStates();
    waitForShotConfirmationState = gameStateMgr->createGameState<WaitForShotConfirmationState>(this);
}

bool MatchMode::isAnotherHoleStarted() const {
    // False while the log has no started hole. An event with the present index, as for another
    // attempt at the same hole, does not count either.
    const auto& hole = match().log.lastHoleStartedEvent();
    return hole && hole->holeIndex > currentHoleIndex;
}

void MatchMode::handleOthersAction(const std::shared_ptr<const UserMatchAction>& action) {
    // Actions of other kinds end here, and so do shots on a hole that is not the one shown.
    const auto* shot = dynamic_cast<const UserShotTakenAction*>(action.get());
    if (!shot || shot->stageIndex != currentHoleIndex) return;
    if (GhostBalls::show(*shot, user.get()))
        addDebugDumpItem(
            EventItem("UserShotTakenAction: Player=OPPONENT HoleIndex=" + std::to_string(currentHoleIndex)));
}

bool MatchMode::toggleWatchMode() {
    isInDebugOpponentWatchMode = !isInDebugOpponentWatchMode;
    if (isInDebugOpponentWatchMode) watchOpponent();
    return isInDebugOpponentWatchMode;
}

// --- its holes

MatchHoleInfo MatchMode::holeAt(int holeIndex) const {
    // Throws std::out_of_range for an index outside the list. A negative one becomes a huge
    // unsigned number and throws as well.
    return match().matchInfo->matchCourseInfo.holes.at(std::size_t(holeIndex));
}

void MatchMode::chooseHole(int holeIndex) {
    constexpr int usualPar = 3;
    const MatchHoleInfo hole = holeAt(holeIndex);
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The game data may be missing or may not know the course. Then the asset set at present stays
    // in use, and a hole without known data gets a par of 3.
    const auto* course = gameData ? gameData->courseConfig.get(hole.course) : nullptr;
    const auto* info = course ? (*course)->getHoleInfo(hole.hole) : nullptr;
    auto& settings = *GolfGameSettings::instance();
    // The qualification is needed: inside the class, the plain name would find this method and not
    // the free function.
    Game::chooseHole(course ? (*course)->asset : settings.currentCourseAssetName, hole.hole,
                     match().matchInfo->manifestId);
    settings.currentHolePar = info ? info->par : usualPar;
    settings.startingTee = hole.tee;
    settings.startingPin = hole.pin;
    loadedHoleIndex = holeIndex;
    // Reset with each choice, since the success of the previous hole would otherwise pass for this
    // one until onHoleLoadedComplete reports.
    isHoleThere = false;
}

void MatchMode::onHoleLoadedComplete(bool success) {
    // Stored before the base hears of it, so that anything it calls can already rely on the flag.
    isHoleThere = success;
    HoleGameMode::onHoleLoadedComplete(success);
}

void MatchMode::place(Golfer& player, const StrokePlayUserShotTakenAction::BallSetupData* next) {
    // A set-up marked as a tee shot is treated like none: its position is ignored and the tee is
    // asked from teeOf. The second argument there is true for the local golfer alone.
    if (next && !next->teeShot)
        player.ball->placeBallAtPosition(next->pos);
    else
        player.placeBallOnTee(teeOf(player), &player == golfer.get());
}

// The remainder picks the wind: with three of them, a shotNumber of 4 gives the one at index 1.
std::optional<MatchWindInfo> MatchMode::nextWind() const { return roundWind(holeAt(currentHoleIndex), shotNumber); }

Wind MatchMode::getWindForShot() const {
    const MatchWindInfo told = nextWind().value_or(MatchWindInfo());
    return windFrom(float(told.angle), told.speed);
}

void MatchMode::prepareShot() {
    // A stop position still at its default means that the ball has not flown, which selects the
    // given lie below.
    const bool hasFlown = golfer->ball->shotResultsData->stopPosition != Vec3();  // since it was placed
    golfer->ball->node().setActive(true);
    wind = getWindForShot();
    setupShot(hasFlown ? Lie::checked : Lie::given);
    setFlagVisibility(golfer.get());
    const auto& settings = *GolfGameSettings::instance();
    // Published last, when wind and aim are set. The set-up is copied into a new object, so that
    // later aiming does not alter what the event's receivers hold.
    eventBus().Publish(SetupInitialShotEvent(
        match().localUserId, shotNumber, recordedHoleIndex(), settings.startingPin, settings.startingTee,
        golfer->ball->position(), std::make_shared<ShotSetupDataModel>(*golfer->shotSetupData), holeAttempt));
}

// --- ball and pins

void MatchMode::handleNewBall(const SelectedGamePlayBallEvent& event) {
    if (decrementController && event.inventoryBall) decrementController->setBallInventoryItem(*event.inventoryBall);
}
void MatchMode::handleNewPins(const SelectedGamePlayPinEvent& event) {
    if (decrementController && event.selectedInventoryPins)
        decrementController->setPinInventoryItems(*event.selectedInventoryPins);
}
void MatchMode::gotoPreAimState() {
    // Reading the flag also clears it, so the explanation appears for one return only. The message
    // has to be in place before the base goes on to the state that shows it.
    if (std::exchange(isBallReturned, false)) {
        preAimState->preShotMessage().messageType = PreShotMessage::MessageType::preDetermined;
        preAimState->preShotMessage().message = translate("game", "message.ball-returned");
    }
    HoleGameMode::gotoPreAimState();
}
void MatchMode::gotoBallFlightState() {
    if (decrementController && gear().isPlayersOwn()) decrementController->showDecrement();
    HoleGameMode::gotoBallFlightState();
}

// --- the player's shots

Promise<> MatchMode::send(std::shared_ptr<UserMatchAction> action, const std::string& what) {
    const Promise<> sent = getService<MatchServiceApi>().sendUserMatchAction(std::move(action));
    // Raised before the callback is attached, so that even a promise that is already settled
    // cannot take the count below 0. Success and failure both lower it again, and each change
    // restarts the clock of limitWaits.
    ++unanswered;
    sent.finally(this, [this] { --unanswered; }).ifPossible();
    logFailure(sent, what);
    return sent;
}
void MatchMode::logFailure(const Promise<>& sent, const std::string& what) {
    sent.catchError(this, [this, what](const Failure& failure) {
        saveServerPromiseFailureToEventLog(what + " Failure: " + failure.message(), true);
    });
}

void MatchMode::sendReady() {
    const int shotIndex = match().ownEvents().getShotIndex();
    addDebugDumpItem(EventItem("SendShotReadyAction: LOCAL HoleIndex=" + std::to_string(currentHoleIndex) +
                               " ShotIndex=" + std::to_string(shotIndex)));
    send(std::make_shared<UserShotReadyAction>(match().localUserId, match().matchInfo->id, currentHoleIndex,
                                               holeAttempt, shotIndex),
         "sendShotReadyAction");
}

Promise<> MatchMode::sendShot(int shotIndex, const GIRData& result) {
    // The action is numbered from the match's log. The shotIndex that the caller passes goes to
    // the recorders' event and the debugging text instead.
    auto shot = std::make_shared<StrokePlayUserShotTakenAction>(
        match().localUserId, match().matchInfo->id, currentHoleIndex, holeAttempt, match().ownEvents().getShotIndex());
    shot->tiebreakerScore = result.tieBreakerScore;
    shot->gir = result.gir;
    return sendShot(shotIndex, std::move(shot));
}
Promise<> MatchMode::sendShot(int shotIndex, std::shared_ptr<UserShotTakenAction> shot) {
    const Ball& ball = *golfer->ball;
    // Takes the set-up from the ball and copies it, so that preparing the next shot leaves this
    // event as it was. Without a user, the inventory in it is null.
    eventBus().Publish(GameModeShotSetupEvent(
        match().localUserId, shotIndex, recordedHoleIndex(), ball.shotRecorder->replay,
        std::make_shared<ShotSetupDataModel>(*ball.shotSetupData), wind, user ? user->inventory : nullptr,
        player().h2hUserData->getTotalMaxTrophies(), 0, holeAttempt));
    // Adds the flight to the action, which must happen before the pointer is moved into send.
    reportShot(*shot, *golfer);
    addDebugDumpItem(EventItem("SendShotTakenAction: Player=LOCAL HoleIndex=" + std::to_string(currentHoleIndex) +
                               " ShotIndex=" + std::to_string(shotIndex)));
    return send(std::move(shot), "sendShotTakenAction");
}

// An event that comes at any other moment tells of a shot that was played before the game was started anew.
Routine MatchMode::returnBalls() {
    // The position outlives the frame, so each event is looked at once; this relies on a log that
    // only grows at its end. last does not outlive it: a return that arrives while no shot is
    // judged is dropped, and of several in one frame the latest counts.
    for (std::size_t read = 0;; co_await nextFrame()) {
        std::shared_ptr<const BallReturnedEvent> last;
        for (const auto& events = match().log.events(); read < events.size(); ++read)
            if (auto returned = std::dynamic_pointer_cast<const BallReturnedEvent>(events[read]);
                returned && returned->userId == match().localUserId && isPresent(*returned))
                last = std::move(returned);
        const GameState* state = gameStateMgr ? gameStateMgr->getCurrentState() : nullptr;
        const bool isShotJudged =
            state && (state == ballFlightState.get() || state == waitForShotConfirmationState.get());
        if (last && isShotJudged) returnBall(*last);
    }
}

void MatchMode::returnBall(const BallReturnedEvent& event) {
    addDebugDumpItem(EventItem("BallReturned: ShotIndex=" + std::to_string(event.shotIndex)));
    // The order matters. The running state is cancelled first, so that it does not carry on with a
    // shot that no longer counts. The shot is then closed for the recorders, and the ball is reset
    // before it is placed, or the reset could undo the placing. The flag comes before playAgain,
    // which may lead on to gotoPreAimState, where it is read.
    gameStateMgr->cancelCurrentGameState();
    shotIsOver(event.shotIndex);
    golfer->ball->reset();
    place(*golfer, &event.ballSetupData);
    isBallReturned = true;
    playAgain(event.shotIndex);
}

bool MatchMode::reachesGreen() const {
    const Ball& ball = *golfer->ball;
    // Without a simulation there is no shot to judge.
    if (!ball.ballSimulation) return false;
    // The rest comes from the end of the computed flight and not from the ball on screen, so the
    // answer is known while the ball is still in the air.
    const Vec3 rest = ball.ballSimulation->lastState.position;
    return ball.ballSimulation->isSunk() ||
           TerrainUtils::isApproach(ball.currentTerrainUnderBall(), GolfPhysicsUtils::GetTerrainBelowPosition(rest));
}

// --- recorders

void MatchMode::handleGameStateChanged(GameState* from, GameState& to) {
    HoleGameMode::handleGameStateChanged(from, to);
    // The button is offered in the flight state alone, and there only if replay data exist; a
    // change to another state passes false.
    if (keepShot) keepShot->showDuringFlight(&to == ballFlightState.get() && getReplayGameModeData());
}

void MatchMode::shotIsOver(int shotIndex) {
    record<ShotCompleteEvent>(shotIndex);
    // Names the shot by the same hole, attempt and index as the event above, so both mean the same
    // recording.
    if (keepShot) keepShot->shotIsOver({recordedHoleIndex(), holeAttempt, shotIndex});
}

void MatchMode::applicationFocused(bool hasFocus) {
    // Covers only the loss of focus; when it returns, nothing is resumed here.
    if (!hasFocus) getService<ReplayServiceApi>().pauseRecording();
}

// --- the support

std::string MatchMode::eventLog(const std::function<std::string(const MatchEvent&)>& lineOf,
                                const std::function<std::string(const EventItem&)>& lineOfItem) const {
    std::vector<std::pair<Instant, std::string>> lines;
    for (auto& item : getEventItems()) lines.emplace_back(item.timeStamp, lineOfItem(item));
    for (auto& event : match().log.events()) lines.emplace_back(event->timestamp, lineOf(*event));
    // Both lists are merged by time, and the stable sort keeps the order of insertion for equal
    // times. An item at 5 and events at 3 and 5 give the event at 3, the item, then the event at
    // 5.
    std::ranges::stable_sort(lines, {}, &std::pair<Instant, std::string>::first);
    std::string all;
    for (auto& [time, line] : lines) all += line + "\n";
    return all;
}

}
