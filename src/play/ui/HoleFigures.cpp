/*
 * Two components that work frame by frame and share no state. HoleFigures looks up the current
 * mode and game state, fades its group when the answer changes, and refreshes the labels from the
 * golfer's ball while a shot is being prepared. FlagIconController projects a point above the flag
 * through the filming camera and shows its icon if that point can be seen and isn't under the
 * figures at the top.
 */
#include "play/ui/HoleFigures.h"

#include "camera/GolfCameraManager.h"
#include "core/text/Translation.h"
#include "physics/course/CourseManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/GameModeManager.h"
#include "play/modes/HoleGameMode.h"
#include "play/states/AimSwingState.h"
#include "play/states/GameState.h"
#include "play/states/PuttingState.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/ScreenPlaces.h"
#include "presentation/effects/Flag.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<HoleFigures> holeFiguresClass("HoleFigures");
static const ComponentClass<FlagIconController> flagIconControllerClass("FlagIconController");

void HoleFigures::describe(Fields<HoleFigures>& f) {
    f("flagDistance", &HoleFigures::flagDistance);
    f("flagHeight", &HoleFigures::flagHeight);
    f.optional("strokes", &HoleFigures::strokes);
    f("canvasGroup", &HoleFigures::canvasGroup);
}

// Without a state manager the state is null, both casts fail, and the answer is false.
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
    // The exchange stores the new answer and compares it with the old one, so a fade starts once
    // per change instead of anew each frame.
    if (std::exchange(isShown, isWanted) != isWanted) canvasGroup->fadeTo(isWanted ? 1 : 0, fadeTime);
}

void HoleFigures::show(const Golfer& golfer) {
    const Ball& ball = *golfer.ball;
    const float feet = ball.distanceToOuterLip(), rise = ball.holePosition.y - ball.position().y;
    const std::string distance = golfer.isPutting() ? GolfTextUtil::getPuttingFormattedDistance(feet, true)
                                                    : GolfTextUtil::getFormattedDistance(feet, true);
    const std::string height = GolfTextUtil::getSlopeText(rise);
    // The cast is unchecked: show() relies on update() having found a HoleGameMode just before. A
    // shot number of 2 gives stroke 3.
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

// --- the sign over the flag

void FlagIconController::describe(Fields<FlagIconController>& f) {
    f.optional("flagYOffset", &FlagIconController::flagYOffset);
    f("flagIcon", &FlagIconController::flagIcon);
}

// The figures of the round stand at the top of the screen.
bool FlagIconController::isBehindFigures() const {
    constexpr float figures = 220;  // units
    const Element& sign = Element::on(node());
    // A parent 1000 units high gives 1000 / 2 - 220 = 280: a sign with a local y above 280 is
    // behind the figures, one at exactly 280 isn't.
    return sign.parent() && node().localPosition().y > sign.parent()->height() / 2 - figures;
}

void FlagIconController::lateUpdate() {
    if (!CourseManager::instance()) return;
    const Flag* flag = Flag::current();
    const auto* camera = GolfCameraManager::filming();
    bool isSeen = false;
    if (flag && flag->IsVisible() && camera) {
        const Vec3 place = flag->node().position() + up * flagYOffset;
        const Vec2 screen = world().part<Scenery>().screenSize();
        // Dividing by the screen size turns x and y into fractions and leaves the depth as it is.
        // isBehindFigures() reads the sign's position, so it has to come after standOver().
        isSeen = UIUtil::isViewportPointVisible(camera->toScreen(place) / Vec3(screen, 1)) &&
                 standOver(Element::on(node()), place) && !isBehindFigures();
    }
    flagIcon->node().setActive(isSeen);
}

}
