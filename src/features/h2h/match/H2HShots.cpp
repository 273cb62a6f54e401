/*
 * Sets the ball and pins for a hole, picks the words shown before each shot, counts strokes and
 * passes on what a stopped ball means. A stroke event leads to countStroke, which updates the side
 * in sides; that count then decides the next pre-shot message and, once the ball rests, the hole
 * result, the panel and the data raised with it. Changes of club, ball and pins go to the server
 * through sendState. currentHoleIndex above 0 means a tie-breaker, which changes both the gear
 * rules and the message.
 */
#include "account/UserServiceApi.h"
#include "core/text/Translation.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/replay/GameModeEvents.h"
#include "models/HoleResult.h"
#include "models/User.h"
#include "physics/ground/TerrainUtils.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/states/MessageStates.h"
#include "play/ui/PlayerHudElementController.h"
#include "presentation/audio/GameSoundManager.h"

// The player's shots in a match of two: what they are played with, what is said before them, and what comes of them.
namespace Game {

// --- what they play with

static std::optional<ActiveMatchData> activeMatch() { return player().h2hUserData->activeMatch; }

// Empty when the user has no active match.
std::vector<std::string> H2HSimultaneousGameModeController::getLockedInPins() const {
    const auto active = activeMatch();
    return active ? active->consumedPinIds : std::vector<std::string>();
}

// A ball and pins that the match has already used up stay in play. For a tie-breaker, nobody can change them.
void H2HSimultaneousGameModeController::settleGear() {
    // Without an active match the defaults leave both consumed lists empty, so the choice falls
    // back to the selected bag.
    const ActiveMatchData active = activeMatch().value_or(ActiveMatchData());
    const InventoryBag& bag = match().matchInfo->getPlayer(sides.user.userId)->inventory->selectedBag();
    const bool hasUsedBall = !active.consumedBallId.empty(), hasUsedPins = !active.consumedPinIds.empty(),
               isTieBreaker = currentHoleIndex > 0;
    // The second argument locks the choice. On hole index 1 with no consumed ball, the bag's ball
    // is used but locked; on hole index 0 it stays open to change.
    gear().setCorrectBallAndPublish(hasUsedBall ? active.consumedBallId : bag.selectedBallId,
                                    hasUsedBall || isTieBreaker);
    gear().setCorrectPinAndPublish(hasUsedPins ? active.consumedPinIds : bag.selectedPinIds,
                                   hasUsedPins || isTieBreaker);
}

// Each caller fills in just the field that changed; the others keep their defaults.
void H2HSimultaneousGameModeController::sendState(UserStateUpdatedAction::UpdatedState state, const char* what) {
    send(std::make_shared<UserStateUpdatedAction>(match().localUserId, match().matchInfo->id, std::move(state)), what);
}
void H2HSimultaneousGameModeController::sendClub() {
    const auto& club = golfer->selectedClub;
    // This runs before each shot and again at the swing, so a club that was already sent is
    // skipped. placePlayers resets lastSelectedClub, so the first club of a hole is sent even if
    // it ended the last one.
    if (!club || lastSelectedClub == club->clubType) return;
    lastSelectedClub = club->clubType;
    sendState({.selectedClubType = club->clubType}, "sendClubChangedAction");
}
void H2HSimultaneousGameModeController::handleNewBall(const SelectedGamePlayBallEvent& event) {
    MatchMode::handleNewBall(event);
    // Without an inventory ball there is no id to show or send, so the panel and the server keep
    // the previous one.
    if (!event.inventoryBall) return;
    userElement->setBall(event.inventoryBall->ballId);
    if (isLoaded) sendState({.selectedBallId = event.inventoryBall->ballId}, "sendBallChangedAction");
}
void H2HSimultaneousGameModeController::handleNewPins(const SelectedGamePlayPinEvent& event) {
    MatchMode::handleNewPins(event);
    // The ids come from the golfer after the base class has handled the event, not from the event
    // itself.
    if (isLoaded) sendState({.selectedPinIds = golfer->getEquippedPinIds()}, "sendPinChangedAction");
}

// --- before a shot

void H2HSimultaneousGameModeController::gotoPreAimState() {
    shotNumber = sides.user.getStrokes();
    prepareShot();
    sendClub();
    hideHoledBalls();
    determinePreAimStateMessage(sides.user.getStrokes());
    // Holds the message until the start: with 2.5 seconds left, holdTime is 2.5. A missed shot's
    // message is not held this way. Both text and hold time must be set before the base class
    // enters the state.
    if (const double wait = secondsToStart(); wait > 0 && !wasMissedAway())
        preAimState->preShotMessage().holdTime = float(wait);
    MatchPlay::gotoPreAimState();
}

// Called without text, this also clears the message of an earlier shot; headers and hold time are
// left as they are.
void H2HSimultaneousGameModeController::say(PreShotMessage::MessageType type, std::string text) {
    preAimState->preShotMessage().messageType = type;
    preAimState->preShotMessage().message = std::move(text);
}

void H2HSimultaneousGameModeController::sayWelcome() {
    // After the start there is nothing to count down to, so the welcome gives way to no message.
    if (secondsToStart() <= 0) return say(PreShotMessage::MessageType::none);
    const auto& settings = *GolfGameSettings::instance();
    const auto& course = session().courseConfig;
    PreShotMessage& message = preAimState->preShotMessage();
    say(PreShotMessage::MessageType::readySetGo);
    message.headerMessage = translate("game", "message.h2h-welcome") + "\n" + (course ? course->getName() : "");
    message.headerHoleParLabel = translate(
        "game", "hole-par",
        {{"hole", std::to_string(settings.currentHoleNumber)}, {"par", std::to_string(settings.currentHolePar)}});
}

// The first case that fits wins, so the order matters: the tie-breaker and the first stroke come
// before rejected or missed shots, and those before any talk of winning.
void H2HSimultaneousGameModeController::determinePreAimStateMessage(int strokes) {
    using enum PreShotMessage::MessageType;
    if (isInDebugOpponentWatchMode) return;
    if (currentHoleIndex > 0) return say(closestToPin);
    if (strokes == 0) return sayWelcome();
    if (wasTooLate()) return say(preDetermined, translate("game", "message.shot-rejected"));
    // They may have seen that ball drop beside the cup: it never got to the server.
    if (wasMissedAway())
        return say(preDetermined, translate("game", "message.shot-missed", {{"number", std::to_string(strokes + 1)}}));
    const bool isPutt = golfer->isPutting(), isReach = canUseHoleOutMessage(*golfer);
    const bool isOpponentIn = sides.opponent.golfer->ball->shotResultsData->isBallInCup;
    const int next = strokes + 1, theirs = sides.opponent.getStrokes();
    // With the opponent at 4 strokes and the user at 2, the next is the 3rd, so holing it beats
    // them. This needs the opponent's ball in the cup or the hole within reach.
    if ((isReach || isOpponentIn) && next < theirs)
        return isPutt ? say(preDetermined, translate("game", "message.putt-to-win"))
                      : say(determinePossibleWinMessage, translate("game", "message.hole-out-win"));
    // Whoever has let the time pass knows how far it is, but not what they play now.
    if (!isOpponentIn && wasTimeUp() && !isPutt && !isReach)
        return say(preDetermined, translate("game", "message.stroke-again", {{"number", std::to_string(next)}}));
    // A draw is announced only against a finished opponent: if they holed out in 4 and the user
    // has played 3, the next stroke is the 4th and can level.
    if (!isOpponentIn) return MatchMode::determinePreAimStateMessage(strokes);
    if (next == theirs)
        return isPutt ? say(preDetermined, translate("game", "message.putt-to-draw"))
                      : say(determinePossibleDrawMessage, translate("game", "message.hole-out-draw"));
}

// --- a shot

void H2HSimultaneousGameModeController::handleAimSwingSubStateChange(AimSwingSubState subState) {
    MatchMode::handleAimSwingSubStateChange(subState);
    // The club may have changed during aiming; sending at the swing reports the one that is really
    // played.
    if (subState == AimSwingSubState::SWING) sendClub();
}

// Hears the strokes of both sides: followOpponent publishes the same event for a person's shots.
// Events without a golfer, or with one outside this match, are ignored. Each side is counted with
// its own shot index, and just the user's strokes are recorded.
void H2HSimultaneousGameModeController::countStroke(const Golfer* player) {
    if (!player || (player != golfer.get() && player != sides.opponent.golfer.get())) return;
    const bool isOwn = player == golfer.get();
    sides.countStroke(sides.sideOf(*player), isOwn ? shotIndex() : opponent->shotIndex());
    hideHoledBalls();
    if (isOwn) record<TookShotEvent>(shotIndex());
}

// Where a ball has come to after so many strokes may please the crowd or not. Where that is neither good nor bad, the
// crowd is silent.
static void letCrowdSpeak(const Ball& ball, HoleResult result) {
    constexpr float volume = 0.5f;
    const TerrainType lie = ball.currentTerrainUnderBall();
    const bool isFairway = TerrainUtils::isFairway(lie);
    const bool isTrouble =
        ball.shotResultsData->isNonPlayable() || TerrainUtils::isRough(lie) || TerrainUtils::isSand(lie);
    if (!isTrouble && !isFairway && !TerrainUtils::isGreen(lie)) return;
    // Lower results are better. On a par 4, lying on the fairway after two strokes rates as Eagle
    // and is cheered, after three as Birdie and is not; on the green, three or four strokes still
    // please.
    const bool isGood = !isTrouble && result <= (isFairway ? HoleResult::Eagle : HoleResult::Par);
    GameSoundManager::play(isGood ? SoundClipTypes::GP_CrowdPositiveNormal : SoundClipTypes::GP_CrowdNegative, volume);
}

void H2HSimultaneousGameModeController::handleOnBallStopped(Golfer& player) {
    const MatchSides::Side& side = sides.sideOf(player);
    // sideOf returns a reference into sides, so comparing addresses tells whose ball it is.
    const bool isOpponent = &side == &sides.opponent, isWatching = modeState() == ModeState::WATCHING_OPPONENT;
    const Ball& ball = *player.ball;
    const int strokes = side.getStrokes();
    // Worked out from the strokes so far, even if the ball is not in the cup; the crowd and the
    // raised event use it too.
    const HoleResult result = determineHoleResult(strokes);
    if (ball.shotResultsData->isBallInCup) {
        side.panel->setFinal(result);
        if (isOpponent)
            GameSoundManager::play(SoundClipTypes::GP_OpponentBallInHole, 0.3f);
        else
            userElement->show();
    } else {
        // Checked only for a ball outside the cup, so holing out with the last allowed stroke
        // still shows a result.
        if (strokes >= match().matchInfo->maxAllowedShots) side.panel->setStrokedOut();
        if (isOpponent && isWatching && !isMatchComplete()) letCrowdSpeak(ball, result);
    }
    ShotResultEvents::Data data;
    // The tie-breaker is tested first, so it keeps its own data even while the user watches the
    // opponent. An ordinary shot of the user's own on the first hole sends the data empty.
    if (side.holeIndex > 0) {
        data = std::make_shared<H2HTieBreakerData>();
    } else if (isWatching) {
        auto watched = std::make_shared<WaitForGameCompleteData>();
        watched->holeIndex = sides.opponent.holeIndex;
        data = watched;
    }
    raiseShotResultsComplete(*player.ball, result, data, strokes);
}

}
