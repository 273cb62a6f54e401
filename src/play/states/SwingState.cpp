/*
 * Translates the inputs of a full swing into the golfer's player parameters, measured against the
 * values remembered at entry. Power is a share of the aimed power, the push aside follows from
 * accuracy, club and ball, and curl is scaled to its maximum. A launch settles the final push,
 * announces the swing and hands over to the owning aim-and-swing state, while a return to the aim
 * first restores the remembered values.
 */
#include "play/states/SwingState.h"

#include "camera/sequences/SwingCameraSequence.h"
#include "core/text/NumberExtensions.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/states/AimSwingState.h"
#include "play/ui/FullSwingUI.h"

namespace Game {

static const ComponentClass<SwingState> swingStateClass("SwingState");

namespace {

// Degrees by which a ball is pushed aside at the end of the arc's light middle: by a club without any accuracy,
// and by the best one.
constexpr float PUSH_PULL_FOR_BASIC_CLUB_AT_TARGET_ZONE = 6.5f, PUSH_PULL_FOR_BEST_CLUB_AT_TARGET_ZONE = 1.1f;
constexpr float overPower = 0.1f, underPower = 0.9f;  // shares of the aimed power for a full input
constexpr float unchangedPower = 0.01f;               // an input that changes nothing
using Player = PlayerParameters;

GolfGameSettings::DebugSettings debugSettings() {
    auto* settings = GolfGameSettings::instance();
    // Defaults stand in for absent settings, so callers need no check of their own.
    return settings ? settings->debugSettings : GolfGameSettings::DebugSettings();
}

}

void SwingState::load() {
    auto* data = dynamic_cast<AimSwingSubStateLoadData*>(objectData.get());
    // Without this data there is neither owner nor interface, which is why later uses check both.
    if (!data) return;
    owner = data->aimSwingState;
    if (data->uiContainer) makeInterface(*data->uiContainer);
    setTutorialMode(tutorialMode);
}

void SwingState::makeInterface(Node& container) { fullSwingUI = makeUI<FullSwingUI>("FullSwingUI", &container); }

void SwingState::setTutorialMode(bool isTutorial) {
    tutorialMode = isTutorial;
    if (fullSwingUI) fullSwingUI->isTutorialMode = isTutorial;
}

void SwingState::onEnterState() {
    PulledBallState::onEnterState();
    if (auto* sequence = cameraMgr ? cameraMgr->CreateSequence<SwingCameraSequence>("SwingCamera") : nullptr) {
        sequence->transitionType = CamTransitionType::NONE;
        sequence->enableQuickTransition = owner && owner->useFadeIn;
        startCamera(sequence, [] {});
    }
    // Goes through the base's pointer, so an interface made by an override of makeInterface is
    // entered as well.
    if (stateUI) stateUI->enterState(*this);
}

void SwingState::handlePowerChange(float power) {
    float& shown = golfer->shotSetupData->playerParameters.power;
    // Starts from the aimed power each time, so repeated inputs do not add up. With 0.8 aimed, an
    // input of 0.5 gives 0.84 and one of -0.5 gives 0.44.
    if (debugSettings().disablePower)
        shown = aimed.power;
    else if (power != unchangedPower)
        shown = aimed.power * (1 + (power > unchangedPower ? overPower : underPower) * power);
}

float SwingState::pushPullAtTargetZone(float accuracyOfClub) {
    // A straight line between the two clubs: an accuracy of 0.5 gives 3.8 degrees.
    return PUSH_PULL_FOR_BASIC_CLUB_AT_TARGET_ZONE +
           accuracyOfClub * (PUSH_PULL_FOR_BEST_CLUB_AT_TARGET_ZONE - PUSH_PULL_FOR_BASIC_CLUB_AT_TARGET_ZONE);
}

void SwingState::handleAccuracyChange(float accuracy, float, float accuracyAtTargetZone) {
    if (debugSettings().disableAccuracy) return;
    accuracy = std::clamp(accuracy, -1.0f, 1.0f);
    const float ofClub = std::clamp(golfer->getClubStat(ClubStatType::Accuracy) / 100, 0.0f, 1.0f);
    const float drift = golfer->getBallStat(BallStatType::AccuracyDriftMult);
    // Rises in two stretches, from 0 in the middle to the club's push at the end of the light
    // middle, then to the maximum at the end of the arc. Only the first stretch depends on the
    // club; the ball's drift scales both.
    const float aside = interpolate(std::abs(accuracy), 0, accuracyAtTargetZone, 1, 0,
                                    drift * pushPullAtTargetZone(ofClub), drift * Player::PUSH_PULL_MAX);
    // A drift above 1 could exceed the maximum, hence the limit. The side, lost by taking the
    // absolute value, comes back from the accuracy.
    golfer->shotSetupData->playerParameters.pushPull =
        std::copysign(std::clamp(aside, 0.0f, Player::PUSH_PULL_MAX), accuracy);
}

void SwingState::handleCurlChange(float curl) {
    if (!debugSettings().disableCurl) golfer->shotSetupData->playerParameters.curl = curl * Player::CURL_MAX;
}

float SwingState::getMaxCurl() const {
    return debugSettings().maxAttribs ? 1 : golfer->getClubStat(ClubStatType::Curl) / 100;
}

float SwingState::getNeedleSpeed() const {
    // This state's own object data is its load data, so the mode's modifier is looked up through
    // the owner.
    return needleRoundTrip(BallStatType::SwingNeedleSpeed, owner ? owner->objectData.get() : nullptr);
}

SwingShotType SwingState::determineSwingShotType(float power, float accuracy) {
    constexpr float mostMissing = 0.1f;  // of the power that reaches the aim
    // Too weak a swing is normal however accurate: an input of -0.2 loses 0.18 of the power, while
    // -0.1 loses 0.09 and is still judged by accuracy. Too much power is not held against the
    // player.
    if (power < 0 && underPower * -power > mostMissing) return SwingShotType::NORMAL;
    const float off = std::abs(accuracy);
    if (off <= TOLERANCE) return SwingShotType::PERFECT;
    return off < GREAT_SHOT_TOLERANCE ? SwingShotType::GREAT : SwingShotType::NORMAL;
}

float SwingState::getAdjustedAccuracy(float accuracy) const {
    const float sweetSpot = golfer->getBallStat(BallStatType::SwingSweetSpot), off = std::abs(accuracy);
    // The rest of the arc is stretched to start at 0: with a sweet spot of 0.2, an accuracy of 0.6
    // becomes 0.5.
    return sweetSpot >= off ? 0 : std::copysign((off - sweetSpot) / (1 - sweetSpot), accuracy);
}

void SwingState::RaiseSwingCompleted(Ball& ball, SwingShotType shotType) {
    SwingEvents::current().onSwing(ball, shotType);
}

void SwingState::takeBackShot() {
    Player& player = golfer->shotSetupData->playerParameters;
    player.power = aimed.power;
    player.pushPull = aimed.pushPull;
    player.curl = aimed.curl;
}

void SwingState::launchBall(float power, float accuracy, float) {
    // The push written by handleAccuracyChange knows nothing of the sweet spot, so a swing that
    // counts as perfect with it gets its aimed push back here.
    if (std::abs(getAdjustedAccuracy(accuracy)) <= TOLERANCE)
        golfer->shotSetupData->playerParameters.pushPull = aimed.pushPull;
    // Has to come before the owner launches, since it replaces power, push and curl with the aimed
    // values. The type of shot below is still judged by the player's real input.
    if (tutorialMode) takeBackShot();
    if (ball) RaiseSwingCompleted(*ball, determineSwingShotType(power, accuracy));
    if (owner) owner->launchBall();  // last: the mode may leave this state at once
}

void SwingState::gotoAim() {
    // Restored before the owner takes over, so that the aim does not start from a half-finished
    // swing.
    takeBackShot();
    if (owner) owner->gotoAim();
}

void SwingState::onShotStart() {
    if (owner) owner->onShotStart();
    PulledBallState::onShotStart();
}
void SwingState::onShotEnd() {
    if (owner) owner->onShotEnd();
    PulledBallState::onShotEnd();
}

}
