/*
 * Takes the player into practice on a hole and out again. switchPractice asks the server first and
 * acts once it has answered. Leaving after a stroke has to wait until the hole ends:
 * isLeavingPractice marks that wait, and endPractice then goes straight to restartHole. A practice
 * that is played to its end shows a popup before the restart.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/SpecialPinWindow.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "features/tournaments/round/TournamentModeEvents.h"
#include "models/User.h"
#include "play/states/AimSwingState.h"
#include "play/states/GameStateManager.h"
#include "play/states/MessageStates.h"
#include "ui/views/UIManager.h"

// A practice pin lets the player try a hole before it counts. The server takes the pin when the practice ends, and begins
// the hole anew then.
namespace Game {

int TournamentGameModeController::practicePins() const {
    const auto player = getService<UserServiceApi>().getUser();
    // A missing player, inventory or pin entry counts as no pins.
    const int* owned = player && player->inventory ? player->inventory->specialPins.get(SpecialPin::PRACTICE_PIN) : nullptr;
    return owned ? *owned : 0;
}

bool TournamentGameModeController::canUsePracticeMode() const {
    return tournamentInfo && tournamentInfo->config->practicePinsEnabled && practicePins() > 0;
}
bool TournamentGameModeController::canStartPractice() const { return canUsePracticeMode() && shotNumber == 0; }

void TournamentGameModeController::onPracticeButton() {
    openSpecialPinWindow(SpecialPin::PRACTICE_PIN, practicePins()).catchError([](const Failure&) {});
}

// Before the first stroke the hole simply goes on, the other way. After one it ends, and begins anew.
Promise<> TournamentGameModeController::switchPractice(bool isOn) {
    return tournamentService->sendPracticePinAction(isOn).then(this, [this, isOn] {
        // The answer can come after the round has ended, or when the mode is already as asked.
        // Then nothing changes and no event goes out.
        if (hasEnded || isPractising == isOn) return;
        if (!isOn && shotNumber > 0) {
            // isPractising stays true until restartHole clears it, so the end of this hole still
            // belongs to the practice.
            isLeavingPractice = true;
            awaited = Awaited::HoleEnd;
            gameStateMgr->setGameState(*waitForShotConfirmationState);
        } else {
            showPractice(isOn);
        }
        eventBus().Publish(PracticeToggleModeEvent(isOn, holeAttempt));
    });
}

void TournamentGameModeController::showPractice(bool isOn) {
    // The flag changes before the wind is taken, because a practice has a wind of its own.
    isPractising = isOn;
    wind = getWindForShot();
    applyWind();
    writePanels();
    if (isOn) aimSwingState->showAimSwingStateStatusMessage(translate("pins", "practice.start-message"));
}

void TournamentGameModeController::endPractice(const HoleCompleteEvent& event) {
    if (isLeavingPractice) return restartHole(event);
    awaited = Awaited::Nothing;
    eventBus().Publish(TournamentPracticeCompleteEvent(event.holeIndex, shotNumber, holeAttempt));
    UIManager::instance()
        ->openGenericPopup(translate("pins", "practice.stop-message-title"),
                           translate("pins", "practice.stop-message-body"), false, translate("common", "continue"))
        .then(this, [this, event] {
            // The round can end while the popup is open, and then no hole may begin.
            if (!hasEnded) restartHole(event);
        });
}

void TournamentGameModeController::restartHole(const HoleCompleteEvent& event) {
    isPractising = isLeavingPractice = false;
    awaited = Awaited::Hole;
    // shotNumber still holds the strokes of the practice here; reset sets it to zero later.
    eventBus().Publish(TournamentHoleRestartEvent(event.holeIndex, shotNumber, holeAttempt));
    eventBus().Publish(PracticeToggleModeEvent(false, holeAttempt));
}

}
