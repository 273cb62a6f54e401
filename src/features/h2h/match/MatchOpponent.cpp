/*
 * Listens to the match and turns what it hears into strokes, timers, replayed shots and the
 * opponent's gear. His actions are not carried out on arrival; they wait in userMatchActionEvents
 * until processGameUserMatchActionEvents is called. Strokes have two sources: a shot that is taken
 * adds one at once, and the server's shot events then set the number outright, so theirs prevails.
 * When a ball stops, the strokes counted so far give the result that is shown and passed on.
 */
#include "core/events/Hear.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/h2h/match/MatchStates.h"
#include "features/replay/GameModeEvents.h"
#include "models/HoleResult.h"
#include "physics/ground/TerrainUtils.h"
#include "play/modes/GearInPlay.h"
#include "play/ui/PlayerHudElementController.h"
#include "presentation/audio/GameSoundManager.h"

// What the other player does, and what comes of every ball. His shots arrive as records; his ball flies as it did with him.
namespace Game {

void H2HSimultaneousGameModeController::followMatch() {
    // The filters hold their own copy of the id, so they do not depend on facts.session, which the
    // handlers below replace.
    const std::string matchId = session().matchInfo->id;
    hear<H2HMatchSessionUpdatedEvent>(
        this, [this](const auto& event) { facts.session = event.matchSession; },
        [matchId](const auto& event) {
            return event.matchSession && event.matchSession->matchInfo && event.matchSession->matchInfo->id == matchId;
        });
    hear<H2HShotEvent>(
        this,
        [this](const auto& event) {
            // Renewed before the event is handled, so that what follows reads the current session.
            // If the service has none, the old one stays.
            if (auto now = h2hService->getCurrentMatchSession()) facts.session = now;
            handleShotEvent(*event.shotEvent);
        },
        [matchId](const auto& event) { return event.shotEvent && event.shotEvent->matchId == matchId; });
    hear<GameUserMatchActionEvent>(this, [this](const auto& event) { handleGameUserMatchActionEvent(event); });
    hear<GolferTookShotEvent>(this, [this](const auto& event) { handleGolferTookShotEvent(event); });
    hear<GolfersBallSimCompleteEvent>(this, [this](const auto& event) { handleGolfersBallSimCompleteEvent(event); });
}

// --- strokes and clocks, as the server counts them

void H2HSimultaneousGameModeController::handleShotEvent(const ShotEvent& event) {
    const bool isOpponent = event.userId == session().opponentUserId;
    // The hole index is used directly as a position in the strokes, so it is checked here, and
    // events of anybody else are dropped.
    if ((!isOpponent && event.userId != session().localUserId) || event.holeIndex < 0 || event.holeIndex >= MAX_HOLES)
        return;
    PlayerSide& player = side(isOpponent ? Side::opponent : Side::user);
    int& strokes = player.strokes[std::size_t(event.holeIndex)];
    if (dynamic_cast<const ShotInputStartedEvent*>(&event)) {
        // shotIndex counts from 0, so it equals the strokes already made: index 2 means two lie
        // behind him. Once that shot is judged, the number below is 3.
        strokes = event.shotIndex;
    } else if (auto* timer = dynamic_cast<const ShotTimerStartedEvent*>(&event)) {
        strokes = event.shotIndex;
        if (isOpponent)
            player.panel->setTimer(timer->inputEndTime, int(toSeconds(timer->inputEndTime - timer->inputStartTime)));
    } else if (dynamic_cast<const ShotInputCompleteEvent*>(&event)) {
        strokes = event.shotIndex + 1;
        if (isOpponent) player.panel->hideTimer();
    } else {
        // Other kinds of shot events say nothing about strokes, so nothing needs to be refreshed.
        return;
    }
    updateStrokes();
}

void H2HSimultaneousGameModeController::handleGolferTookShotEvent(const GolferTookShotEvent& event) {
    if (!event.golfer || (event.golfer != golfer.get() && event.golfer != side(Side::opponent).golfer.get())) return;
    const Side who = sideOf(*event.golfer);
    side(who).panel->hideTimer();
    // Counted at once, without waiting for the server. Its verdict does not count the stroke
    // twice, since it sets the number: from 1 this goes to 2, and the verdict on shot index 1 sets
    // 2 again.
    ++side(who).strokes[std::size_t(holeIndexOf(who))];
    updateStrokes();
    hideHoledBalls();
    if (who == Side::user) eventBus().Publish(TookShotEvent(session().localUserId, facts.currentShotIndex, 0, 0));
}

// --- what he does

// Of several shots that have waited, only the newest is shown.
void H2HSimultaneousGameModeController::handleGameUserMatchActionEvent(const GameUserMatchActionEvent& event) {
    const auto& told = event.userMatchActionEvent;
    const auto& action = told->action;
    if (action->matchId != session().matchInfo->id || action->userId == session().localUserId) return;
    // Only shots push out earlier ones, and only those of the same player and the same concrete
    // type. Updates of club, ball and pins all stay, in their order, since each may carry a
    // different part.
    if (dynamic_cast<const UserShotTakenAction*>(action.get()))
        std::erase_if(userMatchActionEvents, [&](auto& earlier) {
            return earlier->action->userId == action->userId && typeid(*earlier->action) == typeid(*action);
        });
    userMatchActionEvents.push_back(told);
}

void H2HSimultaneousGameModeController::processGameUserMatchActionEvents() {
    // The queue is emptied before the first action is handled. One that arrives meanwhile goes
    // into the new queue and waits for the next call, instead of changing the list under the loop.
    for (auto& event : std::exchange(userMatchActionEvents, {})) {
        const UserMatchAction& action = *event->action;
        if (auto* shot = dynamic_cast<const StrokePlayUserShotTakenAction*>(&action))
            handleUserShotTakenAction(*shot);
        else if (auto* state = dynamic_cast<const UserStateUpdatedAction*>(&action))
            handleUserStateUpdatedAction(*state);
        addDebugDumpItem(EventItem("UserMatchAction: OPPONENT"));
    }
}

void H2HSimultaneousGameModeController::handleUserShotTakenAction(const StrokePlayUserShotTakenAction& action) {
    Golfer& opponent = *side(Side::opponent).golfer;
    side(Side::opponent).panel->hideTimer();
    if (!action.shotSetupData) return;
    // The ball may have been hidden, by place or by hideHoledBalls.
    opponent.ball->node().setActive(true);
    opponent.shotSetupData = action.shotSetupData;
    // If the launch fails, neither the club nor the strokes change.
    if (!opponent.ball->launchFromReplayData(action.shotSetupData, action.shotReplayData)) return;
    selectClub(opponent, action.shotSetupData->clubParameters.clubType);
    if (computer) return hideHoledBalls();  // what the computer plays is counted by the server alone
    GolferTookShotEvent taken;
    taken.golfer = &opponent;
    // Comes back to handleGolferTookShotEvent, which adds the stroke and hides holed balls. That
    // is why only the branch for the computer hides them itself.
    eventBus().Publish(taken);
}

// If the bag has no club of this type, the selected one stays.
void H2HSimultaneousGameModeController::selectClub(Golfer& player, ClubType type) {
    for (auto& club : player.clubBag->clubs)
        if (club && club->clubType == type) player.selectedClub = club;
}

void H2HSimultaneousGameModeController::handleUserStateUpdatedAction(const UserStateUpdatedAction& action) {
    PlayerSide& opponent = side(Side::opponent);
    const auto* player = session().matchInfo->getPlayer(action.userId);
    // Without a known player and his inventory the whole update is dropped, the club included.
    // Beyond that, each part of the state may be absent, and then what he holds stays.
    if (!player || !player->inventory) return;
    const Inventory& owned = *player->inventory;
    const auto& state = action.updatedState;
    if (state.selectedClubType) selectClub(*opponent.golfer, *state.selectedClubType);
    if (state.selectedBallId)
        if (const auto* ball = owned.balls.get(*state.selectedBallId); ball && *ball) {
            giveBall(*opponent.golfer, *ball);
            opponent.panel->setBall((*ball)->ballId);
            opponent.panel->setBallProgressionItem((*ball)->config);
        }
    if (!state.selectedPinIds) return;
    std::vector<std::shared_ptr<InventoryPin>> pins;
    for (auto& id : *state.selectedPinIds) {
        const auto* pin = owned.pins.get(id);
        // A pin he does not own leaves a null in its slot, so the others keep their positions.
        pins.push_back(pin ? *pin : nullptr);
    }
    givePins(*opponent.golfer, std::move(pins));
}

// --- a ball lies still

void H2HSimultaneousGameModeController::handleOnBallStopped(Golfer& player) {
    const Side who = sideOf(player);
    const Ball& ball = *player.ball;
    const int strokes = strokesOf(who);
    const HoleResult result = determineHoleResult(strokes);
    // While this state runs, the local player waits and looks on. Only then do the opponent's
    // balls get the sounds of the crowd.
    const bool isWatching = gameStateMgr->getCurrentState() == waitForGameCompleteState.get();
    if (ball.shotResultsData->isBallInCup) {
        side(who).panel->setFinal(result);
        if (who == Side::user) userElement->show();
        else GameSoundManager::play(SoundClipTypes::GP_OpponentBallInHole, 0.3f);
    } else {
        // Reaching the limit is enough: with 8 shots allowed, the eighth that misses the cup ends
        // the hole for him.
        if (strokes >= session().matchInfo->maxAllowedShots) side(who).panel->setStrokedOut();
        if (who == Side::opponent && isWatching && !isMatchComplete()) {
            const TerrainType lie = ball.currentTerrainUnderBall();
            // The result is reckoned from the strokes so far, though the ball is not in. A fairway
            // therefore asks for a better one than a green does.
            const bool isGood = (lie == TerrainType::Fairway && result <= HoleResult::Eagle) ||
                                (TerrainUtils::isGreen(lie) && result <= HoleResult::Par);
            GameSoundManager::play(isGood ? SoundClipTypes::GP_CrowdPositiveNormal : SoundClipTypes::GP_CrowdNegative,
                                   0.5f);
        }
    }
    // Stays null for a shot on the match's own hole while nobody is watching. A tie-breaker goes
    // before watching, so its data is chosen even if both apply.
    ShotResultEvents::Data data;
    if (holeIndexOf(who) > 0) {
        data = std::make_shared<H2HTieBreakerData>();
    } else if (isWatching) {
        auto watched = std::make_shared<WaitForGameCompleteData>();
        watched->holeIndex = opponentHoleIndex();
        data = watched;
    }
    raiseShotResultsComplete(*player.ball, result, data, strokes);
}

void H2HSimultaneousGameModeController::gotoWaitForGameCompleteState() {
    // Golfer and watch data are handed over before the change, so the state has them when it
    // begins.
    waitForGameCompleteState->setGolfer(*golfer);
    waitForGameCompleteState->setWatchData(facts.currentHoleIndex, session().opponentUserId,
                                           side(Side::opponent).golfer.get(), strokesOf(Side::opponent),
                                           strokesOf(Side::user));
    gameStateMgr->setGameState(*waitForGameCompleteState);
}

// Switching off only clears the flag and does not leave the waiting state. While it is on,
// determinePreAimStateMessage chooses no message.
bool H2HSimultaneousGameModeController::toggleWatchMode() {
    isInDebugOpponentWatchMode = !isInDebugOpponentWatchMode;
    if (isInDebugOpponentWatchMode) gotoWaitForGameCompleteState();
    return isInDebugOpponentWatchMode;
}

}
