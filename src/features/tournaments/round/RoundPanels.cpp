/*
 * Keeps the display around the hole up to date and launches the balls of others who play at the
 * same time. updatePanels follows the game state: it refreshes the clock while the panels are
 * wanted, but writes and fades them only when that changes. Events about gear go to the decrement
 * display, and shots of others go to RemoteShotManager.
 */
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/tournaments/round/FeaturedPlayer.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "models/User.h"
#include "play/modes/RemoteShotManager.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/ui/DecrementController.h"

// What stands around the hole, and the balls of others who play it at this moment.
namespace Game {

void TournamentGameModeController::updatePanels() {
    constexpr Seconds fadeTime{0.18};
    const GameState* state = gameStateMgr->getCurrentState();
    const bool isWaiting = state && state == waitForShotConfirmationState.get();
    const bool isWanted = state && (state == aimSwingState.get() || state == puttingState.get() || isWaiting);
    if (flagIcon) flagIcon->setActive((isWanted && !golfer->isPutting()) || (state && state == ballFlightState.get()));
    if (isWanted) updateClock();
    // The exchange stores the new wish and compares it with the old one. Without this return the
    // fade would start again on each call.
    if (std::exchange(arePanelsShown, isWanted) == isWanted) return;
    if (isWanted) writePanels();
    panels->fadeTo(isWanted ? 1 : 0, fadeTime);
    // Input is switched at once and not at the end of the fade, so panels that are fading out no
    // longer take touches.
    panels->interactable = panels->blocksRaycasts = isWanted;
}

void TournamentGameModeController::writePanels() {
    // The index counts from zero: index 4 in a stage of 9 is shown as hole 5 of 9. In practice the
    // word for it takes the place of the number.
    holeNumField->setText(isPractising ? translate("menu", "practice")
                                       : translate("game", "hole-of", {{"hole", std::to_string(currentHoleIndex + 1)},
                                                                       {"holes", std::to_string(stage().numHoles())}}));
    // The button stays during practice even after a stroke, when canStartPractice is false, as it
    // is also the way out.
    practiceButtonContainer->setActive(isPractising || canStartPractice());
    practicePinsCountLabel->setText("x" + toText(practicePins(), NumberFormat::Thousands));
}

bool TournamentGameModeController::hasVipCompleteHole() const {
    // Without a featured player there is nobody to wait for, so this is true.
    return !featuredPlayer || featuredPlayer->isVipComplete();
}

// A challenge has no end that counts until it is about to close.
void TournamentGameModeController::updateClock() {
    const auto& challenge = tournamentInfo->connectedChallenge;
    const bool isTimed = !challenge || challenge->isWithinCloseDuration();
    timeRemaining->node().setActive(isTimed);
    if (!isTimed) return;
    const Instant end = challenge ? *challenge->closeTime : tournamentInfo->config->getStageEndTime(match().stageIndex);
    const Duration left = end - TimeUtil::gameTimeNow();
    // The text is set only when the whole second changes: 61.7 and 61.2 seconds both floor to 61,
    // and the second call returns early. Flooring also keeps the step below zero distinct, as -0.3
    // becomes -1.
    const auto second = std::chrono::floor<std::chrono::seconds>(left).count();
    if (std::exchange(shownSecond, second) == second) return;
    timeRemaining->setText(TimeUtilFormatter::timeRemainingFormatShort(left));
}

void TournamentGameModeController::handleNewBall(const SelectedGamePlayBallEvent& event) {
    // The event may come without a ball, and the display then keeps the one it has.
    if (decrementController && event.inventoryBall) decrementController->setBallInventoryItem(*event.inventoryBall);
}
void TournamentGameModeController::handleNewPins(const SelectedGamePlayPinEvent& event) {
    if (decrementController && event.selectedInventoryPins)
        decrementController->setPinInventoryItems(*event.selectedInventoryPins);
}

// Only on the hole that is being played here.
void TournamentGameModeController::showOthersShot(const GameUserMatchActionEvent& event) {
    // The cast gives null for actions other than a shot, and these are ignored, as are the
    // player's own shots.
    const auto shot = std::dynamic_pointer_cast<const UserShotTakenAction>(event.userMatchActionEvent->action);
    auto* ghosts = RemoteShotManager::instance();
    if (!shot || shot->userId == match().localUserId || shot->stageIndex != currentHoleIndex || !ghosts ||
        !ghosts->node().isActive() || hasEnded)
        return;
    addDebugDumpItem(EventItem("UserShotTakenAction: Player=OPPONENT HoleIndex=" + std::to_string(currentHoleIndex)));
    // Without a user or his client settings, the avatar stays hidden; the ball is launched all the
    // same.
    const bool isNamed = user && user->clientSettings && user->clientSettings->showShotArcs;
    ghosts->launchBall({shot->userId, shot->shotSetupData, shot->shotReplayData},
                       isNamed ? RemoteShotManager::Avatar::Shown : RemoteShotManager::Avatar::Hidden);
}

}
