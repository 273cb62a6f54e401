/*
 * Gives the pulled shots a common base: it remembers the player's parameters from entry, times the
 * meter's needle and tells the renderer when a drag starts and ends.
 */
#include "play/states/PulledBallState.h"

#include "play/modes/GameModeApis.h"
#include "presentation/rendering/GolfRenderQualityManager.h"

namespace Game {

void PulledBallState::onEnterState() {
    GolfGameState::onEnterState();
    // A copy, so later writes to the set-up leave it alone; a swing scales its power from it and
    // restores it when cancelled.
    aimed = golfer->shotSetupData->playerParameters;
}

void PulledBallState::shutDown(Leaving) { GolfGameState::shutDown(Leaving::Exited); }

float PulledBallState::getOverPowerNeedleSpeedPercent() const { return ClubInfo::overPowerNeedleSpeedPercent; }

float PulledBallState::needleRoundTrip(BallStatType ballStat, const Object* mode) const {
    constexpr float leastRoundTrip = 0.1f;
    auto* modifier = dynamic_cast<const IArrowSpeedModifier*>(mode);
    const float faster = golfer->getBallStat(ballStat) + (modifier ? modifier->getArrowSpeedModifier() : 0),
                ofClub = golfer->getClubStat(ClubStatType::NeedleSpeed);
    // A club time of 2 seconds with a sum of 0.25 gives 1.5 seconds. A sum of -1 doubles the time,
    // and at 1 only the floor keeps it above zero.
    return std::max(ofClub - std::clamp(faster, -1.0f, 1.0f) * ofClub, leastRoundTrip);
}

// While a finger holds the ball, the picture leaves out details that nobody looks at.
static void setBallDragState(bool isInDrag) {
    if (auto* quality = GolfRenderQualityManager::instance()) quality->setBallDragState(isInDrag);
}
void PulledBallState::onShotStart() { setBallDragState(true); }
void PulledBallState::onShotEnd() { setBallDragState(false); }

}
