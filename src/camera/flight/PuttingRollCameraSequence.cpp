/*
 * Films a putt until its result has been seen out. The style chooses between a view from behind
 * the ball and one from beside the green, which a local golfer's putt of over 25 feet gets.
 * fixedUpdate() starts the filming, adds the virtual cameras for the view from behind and ends the
 * sequence once the result is known; lateUpdate() turns the camera and sets the lens beside the
 * green. The picture moves from the sequence's own camera to the manager's main camera when the
 * first virtual camera is added. soundOfHope() runs alongside and drives the crowd.
 */
#include "camera/flight/PuttingRollCameraSequence.h"

#include "camera/GolfCameraManager.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/math/Functions.h"
#include "models/HoleResult.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<PuttingRollCameraSequence> puttingRollCameraSequence("PuttingRollCameraSequence");

void PuttingRollCameraSequence::Setup() {
    constexpr float longest = 25, fadeTime = 1;  // feet of a putt that is seen from behind; seconds
    ShotCameraSequence::Setup();
    closestDistanceToHole = ball->distanceToHole();
    if (!isLocalGolfer()) {
        // A ball already rolling has left its start, so the view is built from where the putt
        // began.
        const Vec3 from = ball->isBallInMotion() ? ball->shotResultsData->startPosition : ball->position();
        CamProperties view = getCameraProperties(from, ball->holePosition);
        view.fov = GolfCameraManager::tuning().PuttingCameraFov();
        transitionTo(view, fadeTime, CamTransitionType::FADEIN);
    } else {
        if (!isReplay()) takeLastView();
        if (glm::distance(ball->position(), ball->holePosition) > longest) style = Style::besideGreen;
    }
}

engine::Camera* PuttingRollCameraSequence::Camera() const {
    return usesOutput ? GolfCameraManager::instance()->CMMainCamera() : ownCamera.get();
}

void PuttingRollCameraSequence::useOutput(bool isUsed) {
    if (usesOutput == isUsed) return;
    // Read before usesOutput changes, because Camera() answers by that flag; the new camera then
    // takes over place, rotation and field without a jump.
    const CameraPose seen{CameraTransform()->position(), CameraTransform()->rotation(), CameraFOV(), {}};
    engine::Camera& output = *GolfCameraManager::instance()->CMMainCamera();
    usesOutput = isUsed;
    ownCamera->setEnabled(!isUsed);
    output.node().setActive(isUsed);
    Camera()->node().setPosition(seen.position);
    Camera()->node().setRotation(seen.rotation);
    Camera()->field = seen.field;
}

void PuttingRollCameraSequence::filmFromHere() {
    useOutput(false);
    ShotCameraSequence::filmFromHere();
}

void PuttingRollCameraSequence::cancelSequence() {
    ShotCameraSequence::cancelSequence();
    // Otherwise the done event could still come after the cancelling.
    farewell.kill();
    phase = Phase::over;
}

void PuttingRollCameraSequence::fixedUpdate() {
    constexpr float delayBesideGreen = 0.5f;  // seconds in which the stroke is still seen from behind
    if (phase == Phase::over || !ball) return;
    if (ball->shotResultsData->isBallInCup && followView) followView->follow = nullptr;
    // endCamSequence() sets the phase to over, so the next step returns before it gets here.
    if (isResultKnown) return endCamSequence();
    if (style == Style::behindBall && !startView) startView = addFixedView(5, 0);
    if (!ball->isBallInMotion()) return;
    // Taking the larger value lets the count catch up with a replay that is ahead and keeps it
    // from running back.
    rolled = std::max(rolled + world().time.fixedStep, ball->replayElapsed);
    if (rolled < (style == Style::besideGreen ? delayBesideGreen : 0)) return;
    phase = Phase::filming;
    if (style == Style::behindBall) filmFromBehind();
    soundOfHope();
}

void PuttingRollCameraSequence::lateUpdate() {
    if (phase == Phase::filming && style == Style::besideGreen && ball) filmFromBesideGreen(world().time.delta);
}

// --- from behind the ball

VirtualCamera& PuttingRollCameraSequence::addView(int priority) {
    if (!usesOutput) {
        useOutput(true);
        CameraBrain& brain = *GolfCameraManager::instance()->CMBrain();
        brain.blendStyle = CameraBrain::Style::ease;
        brain.blendTime = 2;
    }
    Node& made = Blueprint::load(world(), "GolfAssets/Camera/CMVirtualGolfCamera")->instantiate(&node());
    auto& view = *made.get<VirtualCamera>();
    view.priority = priority;
    view.field = ownCamera->field;
    return view;
}

// A camera where the present one is, or nearer to the hole, turned towards the hole.
VirtualCamera& PuttingRollCameraSequence::addFixedView(int priority, float feetNearer) {
    VirtualCamera& view = addView(priority);
    const Node& seen = *CameraTransform();
    const Vec3 toHole = projectOnPlane(ball->holePosition - seen.position(), up);
    const float turn = signedAngle(projectOnPlane(seen.forward(), up), toHole, up);
    // Turns only around the upright axis, so the tilt of the present view stays.
    view.force(seen.position() + normalized(toHole) * feetNearer, rotation(turn, up) * seen.rotation());
    return view;
}

void PuttingRollCameraSequence::filmFromBehind() {
    constexpr float nearHole = 5, nudge = 2;  // feet
    if (isBallGoingToBeInCup() && ball->distanceToHole() <= nearHole) {
        if (stopView) return;
        const Vec3 way = projectOnPlane(ball->holePosition - CameraTransform()->position(), up);
        // A camera 8 feet from the hole moves up to 6; within 5 feet it stays where it is.
        stopView = addFixedView(15, glm::length(way) > nearHole ? nudge : 0);
    } else if (!followView) {
        VirtualCamera& view = addView(10);
        const Quat& turn = CameraTransform()->rotation();
        view.force(ball->position() + turn * Vec3(0, 1, -3), turn);
        view.follow = view.lookAt = &ball->node();
        followView = view;
    }
}

// --- from beside the green

void PuttingRollCameraSequence::filmFromBesideGreen(float delta) {
    constexpr float room = 2, closeToHole = 0.5f;  // feet around ball and hole
    constexpr float widens = 6, narrows = 2;       // of the difference in a second
    const Vec3 place = ball->position(), hole = ball->holePosition, middle = (place + hole) / 2.0f;
    const bool isFirst = !std::exchange(isPlaced, true);
    if (isFirst) node().setPosition(getPositionBasedOnGreenCamLocators().value_or(node().position()));
    const Vec3 eye = node().position();
    // So close to the hole the view holds on the hole itself and the lens no longer changes.
    if (ball->distanceToHole() < closeToHole && isBallGoingToBeInCup())
        return node().setRotation(lookRotation(hole - eye));
    node().setRotation(lookRotation(middle - eye));

    // The lens that just shows both.
    const Vec3 way = normalized(hole - place) * room;
    float edge = 0;
    for (const Vec3& point : {place - way, hole + way, hole + up}) {
        const Vec3 seen = glm::inverse(node().rotation()) * (point - eye);
        // The tangent of half the field that reaches this point: 3 feet aside at a depth of 12
        // with an aspect of 1.5 gives 2 / 12, a field of about 19 degrees. The least depth of 1
        // avoids a division by zero.
        edge = std::max(edge, std::max(std::abs(seen.y), std::abs(seen.x) / aspect()) / std::max(seen.z, 1.0f));
    }
    // Widening is faster, so that ball and hole are not lost from the picture: in 1/60 second it
    // makes about 9.5 percent of the difference, narrowing 3.3.
    const float wanted = 2 * arcTangent(edge) * toDegrees, pace = wanted > ownCamera->field ? widens : narrows;
    ownCamera->field = isFirst ? wanted : lerp(ownCamera->field, wanted, 1 - std::exp(-pace * delta));
}

// --- the end

void PuttingRollCameraSequence::HandleOnShotResultsComplete(HoleResult result, const ResultData& data) {
    holeResult = result;
    resultData = data;
    isResultKnown = true;
    // The result is stored first, since soundOfHope() judges a miss by it.
    soundOfHope();
}

void PuttingRollCameraSequence::endCamSequence() {
    constexpr float rest = 1;  // seconds in which the ball is still looked at
    phase = Phase::over;
    if (ball->shotResultsData->isBallInCup) return raiseDoneAfter(playBallInCupAnimation(holeResult, resultData));
    farewell = callLater(this, Seconds(rest), [this] { RaiseDoneEvent(); });
}

// --- the crowd

// It hopes for a ball that will come close, and regrets one that has passed the hole or rests beside it.
void PuttingRollCameraSequence::soundOfHope() {
    constexpr float hopeFrom = 10, close = 1;  // feet
    if (!ball->ballSimulation) return;
    const bool isSunk = ball->ballSimulation->isSettled() && ball->ballSimulation->isSunk();
    const float distance = ball->distanceToHole();
    if (isResultKnown && !isSunk) {
        if (distance < close && holeResult <= HoleResult::Par) soundOfRegret();
        return;
    }
    // The ball has to come in from 10 feet or more, so a shorter putt raises no hope. The flag is
    // tested last and is spent only when the sound plays.
    if (closestDistanceToHole >= hopeFrom && ball->ballSimulation->closestDistanceToHole < close &&
        distance < hopeFrom && !std::exchange(hasHoped, true))
        GameSoundManager::play(SoundClipTypes::GP_CrowdAnticipation);
    if (!isSunk && closestDistanceToHole < close && distance > closestDistanceToHole) soundOfRegret();
    // Updated last, because the tests above compare with the closest distance of earlier calls:
    // going from 0.6 feet back out to 0.8 means that the ball has passed.
    closestDistanceToHole = std::min(closestDistanceToHole, distance);
}

void PuttingRollCameraSequence::soundOfRegret() {
    constexpr float hopeFades = 0.5f;  // seconds
    // Regret comes only once, and any hope still sounding begins to fade before it.
    if (std::exchange(hasRegretted, true)) return;
    if (auto* sounds = GameSoundManager::instance())
        sounds->stopSfx(sounds->getSfxAudioSource(SoundClipTypes::GP_CrowdAnticipation), hopeFades);
    GameSoundManager::play(SoundClipTypes::GP_CrowdNegative);
}

}
