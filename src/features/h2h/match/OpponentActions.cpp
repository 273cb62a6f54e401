/*
 * Turns the opponent's recorded actions into what is seen on that side: a flying ball, a club in
 * hand, a changed ball or pins. receive queues them, takeNew empties the queue, and show sorts
 * each by kind, with true only for a launched ball.
 */
#include "features/h2h/match/OpponentActions.h"

#include "play/modes/GearInPlay.h"
#include "play/ui/ClubIndicator.h"
#include "play/ui/PlayerHudElementController.h"

namespace Game {

// When several shots are waiting, only the newest is shown.
void OpponentActions::receive(std::shared_ptr<const UserMatchAction> action) {
    if (dynamic_cast<const UserShotTakenAction*>(action.get()))
        std::erase_if(waiting, [&](auto& earlier) { return typeid(*earlier) == typeid(*action); });
    waiting.push_back(std::move(action));
}

bool OpponentActions::show(const UserMatchAction& action) {
    if (auto* shot = dynamic_cast<const StrokePlayUserShotTakenAction*>(&action)) return showShot(*shot);
    if (auto* change = dynamic_cast<const UserStateUpdatedAction*>(&action)) showChange(change->updatedState);
    return false;
}

bool OpponentActions::showShot(const StrokePlayUserShotTakenAction& shot) {
    // Stored before any check, so shotIndex also names a shot whose ball could not be launched.
    lastShotIndex = shot.shotIndex;
    if (!shot.shotSetupData) return false;
    side.golfer->ball->node().setActive(true);
    side.golfer->shotSetupData = shot.shotSetupData;
    // A failed launch leaves the selected club as it was, though the golfer already has the new
    // setup data.
    if (!side.golfer->ball->launchFromReplayData(shot.shotSetupData, shot.shotReplayData)) return false;
    selectClub(shot.shotSetupData->clubParameters.clubType);
    return true;
}

void OpponentActions::selectClub(ClubType type) {
    // Empty places in the bag are skipped. If no club matches, the earlier choice stays and is
    // shown again.
    for (auto& club : side.golfer->clubBag->clubs)
        if (club && club->clubType == type) side.golfer->selectedClub = club;
    if (side.club) side.club->setClubInfo(side.golfer->selectedClub);
}

void OpponentActions::showChange(const UserStateUpdatedAction::UpdatedState& state) {
    if (state.selectedClubType) selectClub(*state.selectedClubType);
    // Each field is optional, and a missing one changes nothing. A ball id that the inventory does
    // not hold leaves the current ball in play.
    if (state.selectedBallId)
        if (const auto* ball = owned->balls.get(*state.selectedBallId); ball && *ball) {
            giveBall(*side.golfer, *ball);
            side.panel->setBall((*ball)->ballId);
            side.panel->setBallProgressionItem((*ball)->config);
        }
    if (!state.selectedPinIds) return;
    givePins(*side.golfer, owned->getInventoryPins(*state.selectedPinIds));
}

}
