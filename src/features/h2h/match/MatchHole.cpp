/*
 * Makes the two golfers, chooses the hole and puts each ball in its place, then prepares the local
 * player's shots and sends each one to the server once its flight is computed. The golfers have to
 * be made first, because the placing, the panels and the messages all reach them through the two
 * sides. From one shot to the next, hasBallFlown and lastShotTaken carry what has happened: they
 * are written when a flight is computed, and read when the next shot is set up or the last one is
 * rejected.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/replay/GameModeEvents.h"
#include "models/User.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "play/computer/CPUGolferController.h"
#include "play/states/AimSwingState.h"
#include "play/states/PreAimState.h"
#include "play/ui/DecrementController.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/PlayerHudElementController.h"
#include "presentation/effects/Flag.h"

// The hole of a match: who stands where, which wind blows, and what is said before a shot.
namespace Game {

// Gives each side its golfer by player index, whatever the order of the list. Afterwards golfer
// and the golfer of the user's side are the same object, which later comparisons with golfer.get()
// rely on. It throws if a player has no inventory or a side stays empty.
void H2HSimultaneousGameModeController::makeGolfers() {
    for (auto& player : session().matchInfo->players) {
        if (!player.inventory) throw std::runtime_error("Somebody in the match has no clubs");
        Golfer& made = makeGolfer(*player.inventory, player.inventory->selectedBag(), player.totalMaxTrophies);
        const bool isLocal = made.playerIndex == session().localPlayerIndex;
        side(isLocal ? Side::user : Side::opponent).golfer = made;
    }
    golfer = side(Side::user).golfer;
    Golfer* opponent = side(Side::opponent).golfer.get();
    if (!golfer || !opponent) throw std::runtime_error("A match needs two players");
    opponent->ingamePlayerType = session().isOpponentABot ? InGamePlayerType::CPU : InGamePlayerType::REMOTE;
    opponent->setAvatarInfo(session().opponentUserId, true);
    opponent->setBallTrailBasedOnCarryTime();
    // The computer exists only against a bot, so later code tells a bot from a human by testing
    // this pointer.
    if (session().isOpponentABot) computer = std::make_unique<ComputerOpponent>(*opponent, *h2hService);
}

// All tie-breakers are played on the second hole of the list.
void H2HSimultaneousGameModeController::chooseHole(int holeIndex) {
    const bool isTieBreaker = holeIndex > 0;
    // Index 0 takes the first entry, and 1, 2 and higher all take the second. For a tie-breaker,
    // at() throws if the list has only one hole.
    const MatchHoleInfo& hole = session().matchInfo->matchCourseInfo.holes.at(isTieBreaker ? 1 : 0);
    const auto& course = isTieBreaker ? session().tieBreakerCourseConfig : session().courseConfig;
    auto& settings = *GolfGameSettings::instance();
    if (course) settings.currentCourseAssetName = course->asset;
    settings.currentHoleNumber = hole.hole;
    const auto* info = course ? course->getHoleInfo(hole.hole) : nullptr;
    // Without a course, or without an entry for this hole, par is 3. The welcome message and
    // getGIR both work with this value.
    settings.currentHolePar = info ? info->par : 3;
    settings.startingTee = hole.tee;
    settings.startingPin = hole.pin;
    loadedHoleIndex = holeIndex;
}

// --- everybody in his place

void H2HSimultaneousGameModeController::resetAfterHoleLoad() {
    // Needs a hole that has started in the session, since each golfer is placed from its event.
    const auto hole = session().lastHoleStartedEvent();
    placeFlag();
    hasBallFlown = false;
    for (auto& each : getGolfers()) {
        each->ball->reset();
        place(*each, session().getUserId(each->playerIndex), *hole);
    }
    // The gear comes before the panels, because the loop below reads the ball each golfer holds by
    // then.
    settleGear();
    for (auto& [player, panel, strokes] : sides) {
        panel->reset();
        panel->setMaxShotsAllowed(session().matchInfo->maxAllowedShots);
        panel->setBall(player->ball->ballId);
        if (panel == opponentElement && player->inventoryBall)  // his own stands beside his pins
            panel->setBallProgressionItem(player->inventoryBall->config);
    }
    updateStrokes();
    // The opponent holds a driver until one of his actions names another club.
    selectClub(*side(Side::opponent).golfer, ClubType::Driver);
    if (computer) computer->holeIsThere(facts.currentHoleIndex);
}

// Puts a ball where the server last knew it: hidden if its player is done with the hole, where his
// last shot left the setup if there is one, and otherwise on the tee.
void H2HSimultaneousGameModeController::place(Golfer& player, const std::string& userId, const HoleStartedEvent& hole) {
    const auto& card = session().matchScorecard;
    // Without a scorecard nobody counts as finished, and the ball stays visible.
    const bool hasFinished = card && card->isPlayComplete(userId, hole.holeIndex);
    player.ball->node().setActive(!hasFinished);
    if (hasFinished) return;
    const auto* state = facts.stateOf(userId, hole);
    if (state && state->lastShotInfo)
        placeFor(player, state->lastShotInfo->ballSetupData);
    else
        player.placeBallOnTee(getTeePositionForGolfer(player.playerIndex), &player == golfer.get());
}

// For a tee shot the stored position is not used; the player's own place beside the tee is
// computed again.
void H2HSimultaneousGameModeController::placeFor(Golfer& player, const BallSetupData& setup) {
    if (setup.teeShot)
        player.placeBallOnTee(getTeePositionForGolfer(player.playerIndex), &player == golfer.get());
    else
        player.ball->placeBallAtPosition(setup.pos);
}

// A shot that was not in time never was: its ball goes back to where it was played from.
void H2HSimultaneousGameModeController::resetFromShotRejection() {
    // The flight no longer counts, so the next gotoPreAimState takes the lie as given instead of
    // checking it.
    hasBallFlown = false;
    golfer->ball->reset();
    golfer->ball->node().setActive(true);
    // Known only if a shot was computed here. Otherwise the event of the current hole says where
    // the ball belongs, and without that event the ball is not moved.
    if (lastShotTaken) return placeFor(*golfer, *lastShotTaken);
    if (const auto hole = facts.getHoleStartedEvent()) place(*golfer, session().localUserId, *hole);
}

// Side by side, each two feet from the tee and as far from the pin as it is.
Vec3 H2HSimultaneousGameModeController::getTeePositionForGolfer(int playerIndex) const {
    // Turns the way from pin to tee around the vertical axis, which keeps its length and its
    // difference in height. The chord comes out as 2: for a way of 100, asin(1/100) is about 0.01,
    // the angle 0.02, and 2 * 100 * sin(0.01) is 2. Index 0 turns one way and the other index the
    // opposite way. The lower bound of 1 keeps the argument of asin within its domain and avoids a
    // division by zero when tee and pin coincide.
    const Vec3 tee = startingTee(), pin = golfer->ball->holePosition, way = tee - pin;
    const float angle = 2 * std::asin(1 / std::max(glm::length(way), 1.0f)) * (playerIndex == 0 ? 1.0f : -1.0f);
    return pin + glm::angleAxis(angle, Vec3(0, 1, 0)) * way;
}

// What the match has used up stays in play, and for a tie-breaker nobody changes anything.
void H2HSimultaneousGameModeController::settleGear() {
    const auto player = getService<UserServiceApi>().getUser();
    // No user, no data for this mode and no active match all end as an empty value here, and then
    // the bag from the match info decides about both ball and pins.
    const auto& match = player && player->h2hUserData ? player->h2hUserData->activeMatch : std::nullopt;
    const MatchPlayerInfo& info = session().matchInfo->players.at(std::size_t(session().localPlayerIndex));
    const InventoryBag& bag = info.inventory->selectedBag();
    const bool hasUsedBall = match && !match->consumedBallId.empty(),
               hasUsedPins = match && !match->consumedPinIds.empty(), isTieBreaker = facts.currentHoleIndex > 0;
    // The flag is set for a used ball and for a tie-breaker, even if the ball itself then comes
    // from the bag. The pins below follow the same rule, independently of the ball.
    gear().setCorrectBallAndPublish(hasUsedBall ? match->consumedBallId : bag.selectedBallId,
                                    hasUsedBall || isTieBreaker);
    gear().setCorrectPinAndPublish(hasUsedPins ? match->consumedPinIds : bag.selectedPinIds,
                                   hasUsedPins || isTieBreaker);
}

// The same consumed pins that settleGear puts into play; the list is empty if no match is active.
std::vector<std::string> H2HSimultaneousGameModeController::getLockedInPins() const {
    const auto player = getService<UserServiceApi>().getUser();
    const auto& match = player && player->h2hUserData ? player->h2hUserData->activeMatch : std::nullopt;
    return match ? match->consumedPinIds : std::vector<std::string>();
}

// This only hides. Making a ball visible again is left to the code that places it, sets up a shot
// or launches a replay.
void H2HSimultaneousGameModeController::hideHoledBalls() {
    for (auto& each : getGolfers())
        if (each->ball->shotResultsData->isBallInCup) each->ball->node().setActive(false);
}

// --- before a shot

// The winds of a hole take turns while it is being played, the same for both.
Wind H2HSimultaneousGameModeController::getWindForShot() const {
    constexpr int secondsOfAWind = 30;
    // A wind chosen in the debug settings goes before those of the match, and does not change with
    // time.
    if (auto& chosen = GolfGameSettings::instance()->debugSettings.wind) return *chosen;
    const auto& holes = session().matchInfo->matchCourseInfo.holes;
    // An index past the end of the list uses its last hole: with two holes, indices 1, 2 and 3 all
    // have the winds of the second.
    const auto& winds = holes.at(std::min(std::size_t(facts.currentHoleIndex), holes.size() - 1)).wind;
    Wind blows;
    if (winds.empty()) return blows;
    // The absolute value keeps the index below from going negative if the clock here is behind the
    // time of the event.
    const int seconds = std::abs(int(toSeconds(TimeUtil::now() - holeStartedEventTime)));
    // With three winds, 95 seconds after the start 95 / 30 gives 3, and 3 % 3 is 0: the first wind
    // blows again.
    const MatchWindInfo& told = winds[std::size_t(seconds / secondsOfAWind) % winds.size()];
    blows.setAngle(float(told.angle), courseMgr->CurrentHole->GetNorth());
    blows.setSpeed(told.speed);
    return blows;
}

// The message fills the time until the shot may be played; who comes late has none.
void H2HSimultaneousGameModeController::showMessageBefore(const ShotTimerStartedEvent& timer, Instant now) {
    // The interface is skipped only when the whole time for the shot is over. Between its start
    // and its end the interface stays, but there is nothing left to wait for.
    preAimState->skipUI = now > timer.inputEndTime;
    // Emptied first, so that a wait from an earlier timer which was not used up cannot hold this
    // message.
    secondsToStart.reset();
    if (now <= timer.inputStartTime) secondsToStart = float(toSeconds(timer.inputStartTime - now));
}

void H2HSimultaneousGameModeController::gotoPreAimState() {
    golfer->ball->node().setActive(true);
    wind = getWindForShot();
    // The flag is spent here: after a flight the lie is checked, while a ball that was only placed
    // takes it as given. A second call without a new flight therefore uses the given lie.
    setupShot(std::exchange(hasBallFlown, false) ? Lie::checked : Lie::given);
    setFlagVisibility(golfer.get());
    sendClubChangedToServer();
    hideHoledBalls();
    determinePreAimStateMessage(strokesOf(Side::user));
    // Set after the message was chosen, on that same message, and spent at once. A later shot gets
    // a hold time only from a new call of showMessageBefore.
    if (secondsToStart) preAimState->preShotMessage().holdTime = *std::exchange(secondsToStart, std::nullopt);
    HoleGameMode::gotoPreAimState();
}

// The first case that fits decides: tie-breaker, first stroke, rejected shot, a chance to win,
// then a chance to draw. Say the opponent is in the hole after 4. With 2 strokes the next is the
// 3rd and may win; with 3 it is the 4th and may draw; with more, nothing is chosen here. While he
// is not in, anything but a chance to win goes to the base class.
void H2HSimultaneousGameModeController::determinePreAimStateMessage(int strokes) {
    using enum PreShotMessage::MessageType;
    if (isInDebugOpponentWatchMode) return;
    PreShotMessage& message = preAimState->preShotMessage();
    const bool isPutt = golfer->isPutting(), isReach = canUseHoleOutMessage(*golfer);
    const int next = strokes + 1, theirs = strokesOf(Side::opponent);
    const bool isOpponentIn = side(Side::opponent).golfer->ball->shotResultsData->isBallInCup;
    // Spent before the cases below return, so the flag silences the message about a rejected shot
    // once, whichever case is chosen now.
    const bool isPlayedAgain = std::exchange(userDidNotTakeShot, false) ? false : facts.wasLastLocalShotRejected();
    auto say = [&message](PreShotMessage::MessageType type, std::string text) {
        message.messageType = type;
        message.message = std::move(text);
    };
    if (facts.currentHoleIndex > 0) return say(closestToPin, "");
    if (strokes == 0) {
        // The welcome needs a timer whose start is still ahead, for it fills that wait. Without
        // one, the first stroke begins with no message.
        const auto timer = facts.getShotTimerStartedEvent();
        if (!timer || timer->inputStartTime <= TimeUtil::now()) return say(none, "");
        const auto& settings = *GolfGameSettings::instance();
        say(readySetGo, "");
        message.headerMessage = translate("game", "message.h2h-welcome") + "\n" +
                                (session().courseConfig ? session().courseConfig->getName() : "");
        message.headerHoleParLabel = translate(
            "game", "hole-par",
            {{"hole", std::to_string(settings.currentHoleNumber)}, {"par", std::to_string(settings.currentHolePar)}});
        return;
    }
    if (isPlayedAgain) return say(preDetermined, translate("game", "message.shot-rejected"));
    if ((isReach || isOpponentIn) && next < theirs)
        return isPutt ? say(preDetermined, translate("game", "message.putt-to-win"))
                      : say(determinePossibleWinMessage, translate("game", "message.hole-out-win"));
    if (!isOpponentIn) return HoleGameMode::determinePreAimStateMessage(strokes);
    if (next == theirs)
        return isPutt ? say(preDetermined, translate("game", "message.putt-to-draw"))
                      : say(determinePossibleDrawMessage, translate("game", "message.hole-out-draw"));
}

// needleSpeed is in hundredths: 85 gives 0.85. The pointer is tested before session() is used, so
// without a session the answer is 0, as it is without a config.
float H2HSimultaneousGameModeController::getArrowSpeedModifier() const {
    return facts.session && session().h2hConfig ? float(session().h2hConfig->matchConfig.needleSpeed) / 100 : 0;
}

// --- a shot

void H2HSimultaneousGameModeController::gotoBallFlightState() {
    if (decrementController) decrementController->showDecrement();
    HoleGameMode::gotoBallFlightState();
}

void H2HSimultaneousGameModeController::handleAimSwingSubStateChange(AimSwingSubState subState) {
    HoleGameMode::handleAimSwingSubStateChange(subState);
    // A club changed since gotoPreAimState is told when the swing begins. If it is the same one,
    // the check in sendClubChangedToServer drops the call.
    if (subState == AimSwingSubState::SWING) sendClubChangedToServer();
}

void H2HSimultaneousGameModeController::sendClubChangedToServer() {
    const auto& club = golfer->selectedClub;
    if (!club || lastSelectedClub == club->clubType) return;
    // Remembered before the outcome of the sending is known: a failure is logged, and the same
    // club is not sent again until another one has been told.
    lastSelectedClub = club->clubType;
    logFailure(h2hService->sendClubChangedAction(*golfer), "sendClubChangedAction");
}

void H2HSimultaneousGameModeController::handleNewBall(const SelectedGamePlayBallEvent& event) {
    if (!event.inventoryBall) return;
    userElement->setBall(event.inventoryBall->ballId);
    if (decrementController) decrementController->setBallInventoryItem(*event.inventoryBall);
    // A choice made before the mode is loaded changes what is shown, but is not sent.
    if (isLoaded) logFailure(h2hService->sendBallChangedAction(*golfer), "sendBallChangedAction");
}

void H2HSimultaneousGameModeController::handleNewPins(const SelectedGamePlayPinEvent& event) {
    if (decrementController && event.selectedInventoryPins)
        decrementController->setPinInventoryItems(*event.selectedInventoryPins);
    if (isLoaded) logFailure(h2hService->sendPinChangedAction(*golfer), "sendPinChangedAction");
}

// The flight of somebody's ball has been computed here: the player's own, since what others play comes as a record.
void H2HSimultaneousGameModeController::handleGolfersBallSimCompleteEvent(const GolfersBallSimCompleteEvent& event) {
    if (event.golfer != golfer.get()) return;
    const Ball& ball = *golfer->ball;
    const auto player = getService<UserServiceApi>().getUser();
    // The setup data goes along as a copy, so the event keeps the values of this shot when the
    // ball's own object changes.
    eventBus().Publish(GameModeShotSetupEvent(
        session().localUserId, facts.currentShotIndex, 0, ball.shotRecorder->replay,
        std::make_shared<ShotSetupDataModel>(*ball.shotSetupData), wind, player ? player->inventory : nullptr,
        player && player->h2hUserData ? player->h2hUserData->getTotalMaxTrophies() : 0, 0, 0));
    // Both marks are set before the shot is sent, so a rejection finds them: where the ball lay,
    // and whether that was the tee.
    hasBallFlown = true;
    lastShotTaken = BallSetupData();
    lastShotTaken->pos = ball.shotResultsData->startPosition;
    lastShotTaken->teeShot = ball.shotSetupData->IsTeeShot;
    addDebugDumpItem(EventItem("SendShotTakenAction: Player=LOCAL HoleIndex=" + std::to_string(facts.currentHoleIndex) +
                               " ShotIndex=" + std::to_string(facts.currentShotIndex)));
    logFailure(h2hService->sendShotTakenAction(*golfer, facts.currentHoleIndex, getGIR(*golfer)),
               "sendShotTakenAction");
}

// The ball must be sunk, or have come to rest where isApproach accepts the step from its old
// terrain to the new; without a simulation the answer is NONE. The strokes are then compared with
// par less two: on a par 4, a count of 2 succeeds and 3 fails.
GreenInRegulationType H2HSimultaneousGameModeController::getGIR(const Golfer& player) const {
    const Ball& ball = *player.ball;
    const bool isOnGreen =
        ball.ballSimulation &&
        (ball.ballSimulation->isSunk() ||
         TerrainUtils::isApproach(ball.currentTerrainUnderBall(),
                                  GolfPhysicsUtils::GetTerrainBelowPosition(ball.ballSimulation->lastState.position)));
    if (!isOnGreen) return GreenInRegulationType::NONE;
    return strokesOf(Side::user) > GolfGameSettings::instance()->currentHolePar - 2 ? GreenInRegulationType::FAILED
                                                                                    : GreenInRegulationType::SUCCEEDED;
}

}
