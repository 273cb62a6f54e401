/*
 * Takes the line of one ball from launch to its end: launch empties it and sets it moving,
 * updateFromReplay feeds it, and update fades a whole-flight line once the ball has stopped. The
 * renderer is made in setTrailProperties, so a launch heard sooner is only noted and made up for
 * there. What hides a line is kept apart from its state, and enableBallTrail weighs those reasons
 * together.
 */
#include "presentation/ball/BallTrailEffect.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "presentation/PlayParts.h"
#include "presentation/ball/ClubTrails.h"

namespace Game {

static const ComponentClass<BallTrailEffect> ballTrailEffect("BallTrailEffect");

// Only in modes with many balls in the air may the player hide the lines of the others.
static bool doesModeAllowHidingArcs() {
    return PlayParts::isPlaying(GameModeKind::Battle) || PlayParts::isPlaying(GameModeKind::Tournament);
}

BallTrailEffect* BallTrailEffect::of(const Ball& ball) {
    return ball.node().findBelow<BallTrailEffect>(Inactive::Include);
}

void BallTrailEffect::created() {
    ball = node().findAbove<Ball>();
    // Without a user the settings stay empty, and the lines then count as wanted.
    if (const auto* users = serviceIfAny<UserServiceApi>())
        if (const auto user = users->getUser()) globalSettings = user->clientSettings;
    Ball::events().onBallLaunch.subscribe(this, [this](Ball& launched) {
        if (ball == &launched) onBallLaunch();
    });
    Ball::events().onSimLaunched.subscribe(this, [this](Ball& launched) {
        if (ball == &launched) simRecordedBounce = false;
    });
    ShotRecorder::onFirstBounce().subscribe(this, [this](BallSimulation& simulation, float carryTime) {
        if (!ball || ball->ballSimulation.get() != &simulation) return;
        // The flag tells a later launch that the trail time is already known. A carry of 4 seconds
        // gives a trail of 6. FollowBall is set only where smoothTrail is made as well, so it can
        // be used here unchecked.
        simRecordedBounce = true;
        if (handleMethod == TrailHandleMethod::FollowBall && SetBallTrailBasedOnCarryTime)
            smoothTrail->setTrailTime(carryTime + cOFFSET_TO_TRAIL_TIME);
    });
}

void BallTrailEffect::setTrailProperties(TrailHandleMethod newMethod, TrailType type) {
    trailSettings = type == TrailType::Player ? &playerTrailSettings : &opponentTrailSettings;
    // The same method again leaves a line in flight alone; a new one launches or clears it.
    if (newMethod == handleMethod) return;
    handleMethod = newMethod;
    if (!smoothTrail) {
        if (newMethod == TrailHandleMethod::FollowBall)
            smoothTrail = node().add<SmoothTrailRenderer>();
        else
            smoothTrail = node().add<SmoothLineRenderer>();
        smoothTrail->apply(*trailSettings);
    }
    smoothTrail->setTrailTime(playerTrailSettings.trailLifeTime);
    // Has to be known before shouldShowFollowTrail is asked below, which reads it.
    canDisableShotArcs =
        !isAlwaysShown && newMethod == TrailHandleMethod::TraceEntireTrail && doesModeAllowHidingArcs();
    // The noted launch is used up here even if the line may not be shown, so it cannot start a
    // later one.
    if (std::exchange(enableOnStartup, false) && shouldShowFollowTrail())
        launch();
    else
        disableBallTrail();
}

void BallTrailEffect::onBallLaunch() {
    if (forceShotArcDisabled) return;
    if (handleMethod == TrailHandleMethod::NotSetup)
        enableOnStartup = true;
    else
        launch();
}

void BallTrailEffect::launch() {
    enableOnStartup = false;
    if (!smoothTrail) return;
    smoothTrail->clearPoints();
    smoothTrail->opacity = 1;
    const bool isPutting = ball && ball->shotSetupData && ball->shotSetupData->IsPutting();
    smoothTrail->leastWidth = isPutting ? trailSettings->puttWidth : trailSettings->width;
    // When the carry time counts and the bounce is not yet recorded, a long time stands in until
    // the bounce sets the real one. If it is recorded already, the time set then is left as it is.
    if (handleMethod == TrailHandleMethod::FollowBall && !SetBallTrailBasedOnCarryTime)
        smoothTrail->setTrailTime(playerTrailSettings.trailLifeTime);
    else if (handleMethod == TrailHandleMethod::FollowBall && !simRecordedBounce)
        smoothTrail->setTrailTime(untilFirstBounce);
    state = TrailState::Moving;
    enableBallTrail();
}

// One reason is enough to hide the line. This sets the renderer either way and keeps the points,
// so it can be called again once a reason is gone.
void BallTrailEffect::enableBallTrail() {
    if (!smoothTrail) return;
    const ClubTrails* clubTrails = ball ? ClubTrails::of(*ball) : nullptr;
    smoothTrail->setEnabled(!(ball && ball->isPhysicsTunerActive) && !(clubTrails && clubTrails->isPlaying()) &&
                            !forceShotArcDisabled && !isHiddenForShot());
}

void BallTrailEffect::disableBallTrail() {
    state = TrailState::Off;
    if (!smoothTrail) return;
    smoothTrail->clearPoints();
    smoothTrail->setEnabled(false);
}

void BallTrailEffect::disableTrailUntilShotComplete() {
    disableBallTrail();
    // Remembers the shot itself, not a mere flag: a launch of this shot heard afterwards stays
    // hidden, while one with new setup data is shown.
    if (ball) hiddenShot = ball->shotSetupData;
}

void BallTrailEffect::setForceShotArcDisabled(bool isDisabled) {
    forceShotArcDisabled = isDisabled;
    if (!smoothTrail) return;
    if (isDisabled) smoothTrail->clearPoints();
    smoothTrail->opacity = 1;  // the line of the shot before may have faded
    smoothTrail->setEnabled(!isDisabled);
}

void BallTrailEffect::setTrailSortingOrder(int order) {
    if (smoothTrail) smoothTrail->order = order;
}

void BallTrailEffect::onBallStopped() {
    hiddenShot.reset();
    // A line that follows the ball does not fade here.
    if (handleMethod == TrailHandleMethod::TraceEntireTrail) state = TrailState::Fading;
}

void BallTrailEffect::updateFromReplay(const ShotReplayDataModel& replay, const Vec3& replayPos, float replayTime) {
    if (!smoothTrail) return;
    // A trail that is hidden during a perfect shot is shown again when the ball rests. If it began then, its line would
    // come straight from the tee.
    const bool isOver = ball && (ball->ballState == Ball::BallStates::BALLSTATE_STOPPED ||
                                 ball->ballState == Ball::BallStates::BALLSTATE_SUNK);
    if (!isOver || !smoothTrail->points().empty()) smoothTrail->updateFromReplay(replay, replayPos, replayTime);
}

void BallTrailEffect::updateWhileStopped() {
    if (smoothTrail) smoothTrail->updateWhileStopped();
}

void BallTrailEffect::update() {
    if (!smoothTrail) return;
    // Equal values mean that the two disagree, as when the line is disabled though the player
    // wants it. So the call comes only on a change; made in each frame with the lines hidden, it
    // would clear the points every time.
    if (canDisableShotArcs && forceShotArcDisabled == showsShotArcs()) setForceShotArcDisabled(!showsShotArcs());
    if (state != TrailState::Fading) return;
    const float fadeTime = trailSettings->trailFadeTime;
    // A fade time of 2 takes away half the opacity per second; zero or less counts as one second.
    // launch sets it back to 1.
    smoothTrail->opacity -= world().time.delta / (fadeTime > 0 ? fadeTime : 1);
    if (smoothTrail->opacity < 0) disableBallTrail();
}

}
