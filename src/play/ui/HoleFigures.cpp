#include "play/ui/HoleFigures.h"

#include "core/text/Translation.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/GameModeManager.h"
#include "play/modes/HoleGameMode.h"
#include "play/states/AimSwingState.h"
#include "play/states/GameStateManager.h"
#include "play/states/PuttingState.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

static const ComponentClass<HoleFigures> holeFiguresClass("HoleFigures");

void HoleFigures::describe(Fields<HoleFigures>& f) {
    f("flagDistance", &HoleFigures::flagDistance);
    f("flagHeight", &HoleFigures::flagHeight);
    f.optional("strokes", &HoleFigures::strokes);
    f("canvasGroup", &HoleFigures::canvasGroup);
}

static bool isBeforeAShot() {
    auto* states = GameStateManager::instance();
    GameState* state = states ? states->getCurrentState() : nullptr;
    return dynamic_cast<AimSwingState*>(state) || dynamic_cast<PuttingState*>(state);
}

void HoleFigures::update() {
    constexpr Seconds fadeTime{0.18};
    const auto* mode = dynamic_cast<const HoleGameMode*>(GameModeManager::getCurrentGameMode());
    const Golfer* golfer = mode ? mode->getGolfer() : nullptr;
    const bool isWanted = golfer && golfer->ball && isBeforeAShot();
    if (isWanted) show(*golfer);
    if (std::exchange(isShown, isWanted) != isWanted) canvasGroup->fadeTo(isWanted ? 1 : 0, fadeTime);
}

void HoleFigures::show(const Golfer& golfer) {
    const Ball& ball = *golfer.ball;
    const float feet = ball.distanceToOuterLip(), rise = ball.holePosition.y - ball.position().y;
    const std::string distance = golfer.isPutting() ? GolfTextUtil::getPuttingFormattedDistance(feet, true)
                                                    : GolfTextUtil::getFormattedDistance(feet, true);
    const std::string height = GolfTextUtil::getSlopeText(rise);
    const int stroke = static_cast<const HoleGameMode*>(GameModeManager::getCurrentGameMode())->getShotNumber() + 1;
    const std::string next = distance + height + std::to_string(stroke);
    if (std::exchange(shown, next) == next) return;
    flagDistance->setText(distance);
    flagHeight->setText(height);
    if (strokes)
        strokes->setText(translate("game", "figures.stroke",
                                   {{"stroke", std::to_string(stroke)},
                                    {"par", std::to_string(GolfGameSettings::instance()->currentHolePar)}}));
}

}
