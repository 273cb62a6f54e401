/*
 * Keeps both players' stroke counts and clocks in step with the match's event log, and replays the
 * opponent's recorded actions on that player's side. begin stores the session that the counting
 * depends on, so it comes first. Strokes arrive from the log through hearMatch or from the screen
 * through countStroke, and both paths end in showStrokes, which writes the panels and the
 * scorecard. Opponent actions wait in a list until they are taken out and shown.
 */
#include "features/h2h/match/MatchSides.h"

#include "play/modes/GearInPlay.h"
#include "play/ui/ClubIndicator.h"
#include "play/ui/PlayerHudElementController.h"

namespace Game {

// The end is passed as an instant, so an event heard late does not lengthen the clock. The second
// value is the full input time with its fraction cut off: 20.7 seconds gives 20.
void MatchSides::Side::showClock(const ShotTimerStartedEvent& timer) const {
    panel->setTimer(timer.inputEndTime, int(toSeconds(timer.inputEndTime - timer.inputStartTime)));
}

void MatchSides::begin(H2HMatchSessionPointer session) {
    match = std::move(session);
    user.userId = match->localUserId;
    opponent.userId = match->opponentUserId;
    opponent.panel->isOpponent = true;
}

void MatchSides::beginHole() {
    for (Side* side : both()) {
        side->panel->reset();
        side->panel->setMaxShotsAllowed(match->matchInfo->maxAllowedShots);
        side->panel->setBall(side->golfer->ball->ballId);
    }
    showStrokes();
}

void MatchSides::hearMatch() {
    const auto& events = match->log.events();
    // The position carries over between frames, so the log may only grow at its end. It moves on
    // before the event is handled, and events that are not about shots are passed over.
    while (heardEvents < events.size())
        if (auto* shot = dynamic_cast<const ShotEvent*>(events[heardEvents++].get())) hear(*shot);
}

void MatchSides::hear(const ShotEvent& event) {
    const bool isOpponent = event.userId == opponent.userId;
    // Drops events of other users and holes outside 0 to 4, which would index past the strokes
    // array.
    if ((!isOpponent && event.userId != user.userId) || event.holeIndex < 0 || event.holeIndex >= MAX_HOLES) return;
    Side& side = isOpponent ? opponent : user;
    int& strokes = side.strokes[std::size_t(event.holeIndex)];
    // The index counts from zero and so equals the strokes made before this shot: index 2 gives 2
    // when the clock starts and 3 once the input is complete. Setting the count rather than adding
    // to it keeps a repeated event from counting twice.
    strokes = event.shotIndex;
    if (auto* timer = dynamic_cast<const ShotTimerStartedEvent*>(&event)) {
        if (isOpponent) side.showClock(*timer);
    } else if (dynamic_cast<const ShotInputCompleteEvent*>(&event)) {
        ++strokes;
        if (isOpponent) side.panel->hideTimer();
    }
    showStrokes();
}

void MatchSides::countStroke(Side& side, int shotIndex) {
    int& strokes = side.strokes[std::size_t(side.holeIndex)];
    // For shot index 2, a count of 3 means the log was heard first, and nothing is left to do; a
    // count of 2 becomes 3.
    if (strokes > shotIndex) return;
    strokes = shotIndex + 1;
    side.panel->hideTimer();
    showStrokes();
}

void MatchSides::showStrokes() {
    for (Side* side : both()) {
        side->panel->setNumShots(side->getStrokes());
        const auto& card = match->log.scorecard;
        if (auto* score = card ? card->find(side->userId, side->holeIndex) : nullptr)
            score->strokes = side->getStrokes();
    }
}

void MatchSides::showHud(bool isShown) {
    for (Side* side : both()) isShown ? side->panel->show() : side->panel->hide();
    if (opponent.club) opponent.club->node().setActive(isShown && opponent.club->hasClubInfo());
}

// When several shots are waiting, only the newest is shown.
void OpponentActions::receive(std::shared_ptr<const UserMatchAction> action) {
    // Only a shot replaces waiting actions, and only those of its exact type. A shot, a change and
    // a newer shot leave the change followed by the newer shot.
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
    lastShotIndex = shot.shotIndex;
    if (!shot.shotSetupData) return false;
    side.golfer->ball->node().setActive(true);
    side.golfer->shotSetupData = shot.shotSetupData;
    if (!side.golfer->ball->launchFromReplayData(shot.shotSetupData, shot.shotReplayData)) return false;
    selectClub(shot.shotSetupData->clubParameters.clubType);
    return true;
}

void OpponentActions::selectClub(ClubType type) {
    for (auto& club : side.golfer->clubBag->clubs)
        if (club && club->clubType == type) side.golfer->selectedClub = club;
    if (side.club) side.club->setClubInfo(side.golfer->selectedClub);
}

void OpponentActions::showChange(const UserStateUpdatedAction::UpdatedState& state) {
    if (state.selectedClubType) selectClub(*state.selectedClubType);
    if (state.selectedBallId)
        if (const auto* ball = owned->balls.get(*state.selectedBallId); ball && *ball) {
            giveBall(*side.golfer, *ball);
            side.panel->setBall((*ball)->ballId);
        }
    if (!state.selectedPinIds) return;
    givePins(*side.golfer, owned->getInventoryPins(*state.selectedPinIds));
}

}
