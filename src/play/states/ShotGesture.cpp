/*
 * Works out the needle's time for there and back from club, ball and mode, and passes the start
 * and end of a drag to the renderer if its quality manager exists.
 */
#include "play/states/ShotGesture.h"

#include "play/modes/GameModeApis.h"
#include "presentation/rendering/GolfRenderQualityManager.h"

namespace Game::ShotGesture {

static constexpr float leastRoundTrip = 0.1f;  // seconds

float needleRoundTrip(const Golfer& golfer, BallStatType ballStat, const Object* mode) {
    // A null mode, or one without a modifier, adds nothing.
    auto* modifier = dynamic_cast<const IArrowSpeedModifier*>(mode);
    const float faster = golfer.getBallStat(ballStat) + (modifier ? modifier->getArrowSpeedModifier() : 0),
                ofClub = golfer.getClubStat(ClubStatType::NeedleSpeed);
    // The limits let the time at most double; a full reduction ends at the floor instead of zero.
    return std::max(ofClub - std::clamp(faster, -1.0f, 1.0f) * ofClub, leastRoundTrip);
}

void setBallDragState(bool isInDrag) {
    if (auto* quality = GolfRenderQualityManager::instance()) quality->setBallDragState(isInDrag);
}

}
