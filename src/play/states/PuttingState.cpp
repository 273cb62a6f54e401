/*
 * Turns a pull into a putt by moving the target along the chosen direction and deriving the power
 * from where the target lies. Changes of power and direction are stored and marked dirty, and the
 * next update applies them together: target first, then power and preview line. Before a launch,
 * forceUpdateShotParameters does the same without waiting and builds the shot. The launch then
 * adds the push aside from the last reported accuracy and ends the state.
 */
#include "play/states/PuttingState.h"

#include "account/UserServiceApi.h"
#include "camera/sequences/SwingCameraSequence.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "physics/finders/ShotFinder.h"
#include "physics/shots/ShotDefault.h"
#include "play/input/AimMarks.h"
#include "play/input/DraggedAim.h"
#include "play/input/PuttPreviewLineController.h"
#include "play/input/ShotSetupManager.h"
#include "play/states/SwingState.h"
#include "play/ui/FullSwingUI.h"
#include "play/ui/PuttingUI.h"

namespace Game {

static const ComponentClass<PuttingState> puttingStateClass("PuttingState");

namespace {

// Each line applies to players with fewer trophies than this.
constexpr struct {
    int trophies;
    float deadZone;
} deadZones[] = {{20, 0.2f}, {50, 0.13f}, {100, 0.08f}, {200, 0.04f}};

constexpr float tapIn = 3.05f;  // feet to the cup: what reads as 3

// A tap-in has a speed of its own, however far the ball was pulled: enough for every slope, and too little to jump over
// the cup.
std::optional<float> aimOfTapIn(const Ball& ball) {
    constexpr float sureAim = 3;  // times as far as the cup lies
    const float toHole = ball.distanceToHole();
    // A cup 2 feet away gives an aim of 6 feet; beyond the tap-in distance the result is empty and
    // the pull decides.
    return toHole <= tapIn ? std::optional(toHole * sureAim) : std::nullopt;
}

// How far a putt is pushed aside. With a better putter than a beginner's, an inaccurate putt stays nearer to its line.
// At the end of the arc's light middle it gains the same share as a full swing does with a better club; at the end of
// the arc it gains nothing. The nearer a tap-in, the less an error can turn it away: from a foot none does.
float pushPullOf(const Golfer& golfer, float accuracy) {
    constexpr float beginnersAccuracy = 0.15f, middle = FullSwingUI::MAX_ACCURACY_DEAD_ZONE;
    const float ofPutter = std::clamp(golfer.getClubStat(ClubStatType::Accuracy) / 100, 0.0f, 1.0f);
    // The best putter gets 1.1 / 5.69, about 0.19 of the beginner's push; a putter at the
    // beginner's accuracy gets 1.
    const float share =
        SwingState::pushPullAtTargetZone(ofPutter) / SwingState::pushPullAtTargetZone(beginnersAccuracy);
    // Stays 0 within the light middle and rises to 1 at the end of the arc, where the putter's
    // share no longer counts.
    const float beyond = std::clamp((std::abs(accuracy) - middle) / (1 - middle), 0.0f, 1.0f);
    const float distance = std::min(golfer.ball->distanceToHole() / tapIn, 1.0f);
    // The distance factor is squared: at half the tap-in distance a quarter of the push is left,
    // and from the full distance on all of it. The sign of the accuracy gives the side.
    return accuracy * PlayerParameters::PUSH_PULL_MAX * (share + (1 - share) * beyond) * distance * distance;
}

}

void PuttingState::load() {
    puttingUI = makeUI<PuttingUI>("PuttingUI");
    const auto user = playerIfAny();
    // Without a user the count is 0, which leads to the widest dead zone.
    userTrophies = user ? user->h2hUserData->getTotalTrophies() : 0;
    // Hands on a mode that was set before the interface existed.
    setTutorialMode(tutorialMode);
}

void PuttingState::setTutorialMode(bool isTutorial) {
    tutorialMode = isTutorial;
    if (puttingUI) puttingUI->setTutorialMode(isTutorial);
}

void PuttingState::onEnterState() {
    PulledBallState::onEnterState();
    AnalyticsUtils::flushAnalytics();
    ball->node().setActive(true);
    auto& setup = *golfer->shotSetupData;
    setup.aimPosition = computePositionOnGround(setup.aimPosition);
    if (auto* aimer = TargetAimer::current()) aimer->setPosition(setup.aimPosition);
    if (auto* preview = PuttPreviewLineController::current()) {
        preview->golfer = golfer;
        preview->showSlopes(true);
    }
    const float longest =
        ShotSetupManager::getMaxClubDistanceForTerrainUnderBall(*golfer, ball->currentTerrainUnderBall());
    // Even a club with a short reach can aim three quarters of the way: with the cup 40 away, at
    // least 30.
    maxAimerDistInFeet =
        std::max(longest, MAX_PUTT_DIST_SCALE_FACTOR * glm::distance(ball->position(), ball->holePosition));
    if (auto* sequence =
            cameraMgr ? cameraMgr->CreateSequence<PuttingSwingCameraSequence>("PuttingSwingCamera") : nullptr) {
        sequence->transitionType = CamTransitionType::NONE;
        startCamera(sequence, [] {});
    }
    if (puttingUI) puttingUI->enterState(*this);
    // Makes the first update place the target, though no input has come yet.
    isDirty = true;
}

void PuttingState::shutDown(Leaving how) {
    PulledBallState::shutDown(how);
    // Drops an input not yet applied, so that a further update would not bring back the preview
    // just reset.
    isDirty = false;
    if (auto* preview = PuttPreviewLineController::current()) {
        preview->reset();
        preview->showSlopes(false);
    }
}

void PuttingState::update() {
    // Reads and clears the flag in one step, so several inputs within a frame cost one
    // recalculation.
    if (!std::exchange(isDirty, false)) return;
    placeAimer();
    updateAimingElements(newPowerMod > PuttingUI::minPowerInput);
}

void PuttingState::placeAimer() {
    const auto fixed = aimOfTapIn(*ball);
    // For a tap-in both limits of the distance are equal, so the strength of the pull has no
    // effect and only the direction counts. Otherwise the distance runs from 0 to the longest aim.
    const Vec3 target = GolfAimerPositionUtil::getNewPositionForCursorNormalized(
        ball->position(), newPowerMod, puttingDirection, fixed.value_or(0), fixed.value_or(maxAimerDistInFeet));
    golfer->shotSetupData->aimPosition = target;
    if (auto* aimer = TargetAimer::current()) aimer->setPosition(target);
}

void PuttingState::takePower() {
    auto& setup = *golfer->shotSetupData;
    // Depends on the aim position, not on the pull itself, so placeAimer has to run first;
    // otherwise the power would belong to the previous target.
    setup.playerParameters.power = ShotSetupManager::getInitialPutterPower(ball->position(), setup.aimPosition);
}

void PuttingState::updateAimingElements(bool recalculateShotArc) {
    if (!recalculateShotArc) return;
    // Comes before the check for a preview, so the power is right even where no line can be drawn.
    takePower();
    auto* preview = PuttPreviewLineController::current();
    if (!preview) return;
    preview->renderPuttPreviewLine([this](PuttPreviewLineController::PuttPreviewSimResults result) {
        if (puttingUI) puttingUI->puttPreviewSimResults = result;
    });
}

// The order matters: the power and the new shot both read the aim position that placeAimer writes.
// Clearing the flag keeps the next update from repeating the work.
void PuttingState::forceUpdateShotParameters() {
    placeAimer();
    takePower();
    auto& setup = *golfer->shotSetupData;
    setup.shot = std::make_shared<ShotDefault>(ball->position(), setup.aimPosition);
    isDirty = false;
}

void PuttingState::handlePowerChange(float power) {
    newPowerMod = power;
    if (power > PuttingUI::minPowerInput) {
        isDirty = true;
        return;
    }
    // Too weak a pull does not mark the state dirty. The line is removed instead, and the result
    // reset, so the interface does not go on showing the outcome of a stronger pull.
    auto* preview = PuttPreviewLineController::current();
    if (preview && preview->isVisible()) preview->reset();
    if (puttingUI) puttingUI->puttPreviewSimResults = PuttPreviewLineController::PuttPreviewSimResults::MISS;
}
void PuttingState::handleAccuracyChange(float accuracy, float, float) { newAccuracyMod = accuracy; }
void PuttingState::handlePuttingDirectionChange(const Vec3& direction) {
    puttingDirection = direction;
    isDirty = true;
}

float PuttingState::getNeedleSpeed() const { return needleRoundTrip(BallStatType::PuttNeedleSpeed, objectData.get()); }

PuttingShotType PuttingState::determinePuttingType(float, float accuracy) {
    const float off = std::abs(accuracy);
    // Both limits are strict: an accuracy of exactly 0.05 is great, and one of exactly 0.15 is
    // normal.
    if (off < TOLERANCE) return PuttingShotType::PERFECT;
    return off < GREAT_SHOT_TOLERANCE ? PuttingShotType::GREAT : PuttingShotType::NORMAL;
}

PuttingState::DeadZone PuttingState::getDeadZoneInfo(float accuracyMod, float deadZoneAdditive) const {
    float width = deadZoneAdditive;
    const int trophies = tutorialMode ? 0 : userTrophies;
    // The first match wins, so the table has to stay sorted by rising trophies. With 60 trophies
    // and 0.05 from the ball the width is 0.13; from 200 trophies on the ball's value stands
    // alone. Tutorial mode counts as 0 trophies.
    for (auto& zone : deadZones)
        if (trophies < zone.trophies) {
            width = std::clamp(deadZoneAdditive + zone.deadZone, 0.0f, 1.0f);
            break;
        }
    return {std::abs(accuracyMod) <= width, width};
}

float PuttingState::getAdjustedAccuracyMod(float accuracyMod) const {
    const float accuracy = std::clamp(golfer->getBallStat(BallStatType::AccuracyDriftMult) * accuracyMod, -1.0f, 1.0f);
    const DeadZone zone = getDeadZoneInfo(accuracy, golfer->getBallStat(BallStatType::PuttSweetSpot));
    // Also protects the division below: accuracy is at most 1, so a width of 1 or more returns
    // here.
    if (zone.isInside) return 0;
    // Stretches what lies outside the zone back over the whole range, so the push starts from 0 at
    // its edge. With a width of 0.2, an accuracy of 0.6 becomes 0.5.
    return std::copysign((std::abs(accuracy) - zone.width) / (1 - zone.width), accuracy);
}

float PuttingState::getStraightZone() const {
    const float drift = golfer->getBallStat(BallStatType::AccuracyDriftMult);
    const float width = getDeadZoneInfo(0, golfer->getBallStat(BallStatType::PuttSweetSpot)).width;
    // Undoes the drift, which getAdjustedAccuracyMod applies before it compares with the width: a
    // width of 0.1 and a drift of 0.5 keep raw accuracies up to 0.2 straight. Without drift each
    // putt is straight, and nothing is divided by zero.
    return drift > 0 ? std::min(width / drift, 1.0f) : 1;
}

void PuttingState::launchBall(float, float, float) {
    // Uses the accuracy last stored by handleAccuracyChange; the arguments are ignored.
    golfer->shotSetupData->playerParameters.pushPull = pushPullOf(*golfer, getAdjustedAccuracyMod(newAccuracyMod));
    raiseDoneEvent();  // last: the mode may leave this state at once
}

}
