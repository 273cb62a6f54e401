/*
 * Gives a camera that watches a struck ball its first view, the news of that ball's result and the
 * celebration at the cup. Setup places the node and listens for the result; a derived class may
 * answer it with playBallInCupAnimation. The effects then call back, the camera moves away from
 * the hole, and the end of that move fills circle. While circle is empty, update leaves the node
 * alone; afterwards it turns it around the hole.
 */
#include "camera/flight/ShotCameraSequence.h"

#include "camera/GolfCameraManager.h"
#include "models/HoleResult.h"
#include "physics/course/CourseManager.h"
#include "presentation/PlayParts.h"
#include "presentation/audio/GameSoundManager.h"
#include "presentation/effects/EffectsController.h"

namespace Game {

void ShotCameraSequence::Setup() {
    const auto& manager = *GolfCameraManager::instance();
    node().setPosition(isReplay() ? manager.replayCameraPosition : manager.previousCamera.position);
    node().setRotation(isReplay() ? manager.replayCameraRotation : manager.previousCamera.rotation);
    // Unsubscribing first keeps a repeated Setup from handling one result twice.
    auto& results = ShotResultEvents::current().onShotResultsComplete;
    results.unsubscribe(this);
    results.subscribe(this, [this](Ball& reported, HoleResult result, const ResultData& data, int) {
        if (ball == &reported) HandleOnShotResultsComplete(result, data);
    });
}

void ShotCameraSequence::update() {
    if (circle && ball) rotateAroundHole();
}

bool ShotCameraSequence::isReplay() {
    auto& modes = PlayParts::current().modes;
    return modes && modes->isReplaying();
}

bool ShotCameraSequence::isLocalGolfer() const {
    auto& modes = PlayParts::current().modes;
    return !modes || !modes->localGolfer() || golfer == modes->localGolfer();
}

bool ShotCameraSequence::isBallGoingToBeInCup() const {
    if (!ball->shotRecorder) return false;
    const auto& replay = *ball->shotRecorder->replay;
    const auto last = replay.getLastSnapshot();
    // The sunk flag counts only once the last snapshot is of type End; before that, or without a
    // recorder, the answer is false.
    return last && last->type == SnapshotType::End && replay.sunk;
}

Vec3 ShotCameraSequence::groundDirection() const {
    // A ball at rest, or moving straight up or down, has no level velocity; the line from the
    // shot's start to the ball then gives the direction.
    const Vec3 level = normalized(projectOnPlane(ball->velocity, up));
    if (level != Vec3(0)) return level;
    return normalized(projectOnPlane(ball->position() - ball->shotResultsData->startPosition, up));
}

std::optional<Vec3> ShotCameraSequence::getPositionBasedOnGreenCamLocators() const {
    const Hole* hole = CourseManager::instance() ? CourseManager::instance()->CurrentHole.get() : nullptr;
    if (!hole) return {};
    const Vec3 way = normalized(projectOnPlane(ball->velocity, up));
    // Those beyond the hole see the ball come; when there are none, any will do.
    for (bool isBeyondHole : {true, false}) {
        std::optional<Vec3> best;
        float widest = -1;
        for (const auto& locator : hole->GreenCamLocators) {
            if (!locator) continue;
            const Vec3 place = locator->position();
            if (isBeyondHole && glm::dot(place - ball->holePosition, way) < 0) continue;
            // Taken from the place to the ball, so a ball rolling straight at the camera gives 180
            // degrees and one rolling straight away from it 0; the widest angle wins.
            const float angle = angleBetween(projectOnPlane(ball->position() - place, up), way);
            if (angle > widest) widest = angle, best = place;
        }
        if (best) return best;
    }
    return {};
}

Promise<> ShotCameraSequence::playBallInCupAnimation(HoleResult holeResult, const ResultData& data) {
    if (holeResult <= HoleResult::Eagle)
        GameSoundManager::play(SoundClipTypes::GP_CrowdPositiveHigh);
    else if (holeResult <= HoleResult::Par)
        GameSoundManager::play(SoundClipTypes::GP_CrowdPositiveNormal);
    else if (holeResult == HoleResult::Bogey)
        GameSoundManager::play(SoundClipTypes::GP_CrowdPositiveLow);
    const Vec3 direction = overrideShotResultRotation.value_or(ball->getReplayVectorForAnimation());
    // Called later by the effects, when the sequence may be gone or cancelled, so both are checked
    // before the camera is touched.
    auto circleHole = [self = Ref<ShotCameraSequence>(this)] {
        if (self && !self->sequenceCancelled) self->startBallInCupAnimation();
    };
    auto* effects = EffectsController::current();
    if (!effects) {
        circleHole();
        return Promise<>::resolved();
    }
    return effects->playGenericBallInHoleEffect(holeResult).then(this, [holeResult, data, direction, circleHole] {
        auto* controller = EffectsController::current();
        return controller ? controller->playShotResultEffect(holeResult, data, direction, circleHole)
                          : Promise<>::resolved();
    });
}

void ShotCameraSequence::startBallInCupAnimation() {
    constexpr float rise = 2, back = 30, duration = 0.5f;  // feet, seconds
    filmFromHere();
    // Backs off along the line from the hole through the raised eye. An eye 15 feet off and 6 up
    // is lifted to 8, which is 17 feet from the hole, and ends 47 feet away.
    const Vec3 hole = ball->holePosition, start = node().position() + up * rise;
    const CamProperties away{start + normalized(start - hole) * back, hole, GolfCameraManager::PUTT_ANIMATION_FOV};
    moveTo(away, duration)
        .then(this,
              [this] {
                  // Filled on arrival, so that circling does not pull against the move. The
                  // distance reached becomes the outer limit, and the way leads inwards first.
                  circle = {glm::distance(node().position(), ball->holePosition), false};
              })
        .orTold();
}

void ShotCameraSequence::filmFromHere() {
    if (const Node* seen = CameraTransform()) show({seen->position(), seen->rotation(), CameraFOV(), {}});
}

// Slowly around it, in to the nearest distance and out again.
void ShotCameraSequence::rotateAroundHole() {
    constexpr float nearest = 10, feetPerSecond = 3, degreesPerSecond = 5;
    const float delta = world().time.delta;
    const Vec3 hole = ball->holePosition, off = node().position() - hole, away = normalized(off);
    const float distance = glm::length(off), step = feetPerSecond * delta;
    const Vec3 moved = away * (distance + (circle->isGoingOut ? step : -step));
    // Coming in, this stays false until the distance falls below 10; going out, it stays true
    // until farthest is reached. From 47 feet the way in takes about 12 seconds, in which the view
    // turns some 62 degrees.
    circle->isGoingOut = distance < (circle->isGoingOut ? circle->farthest : nearest);
    const Quat turn = rotation(degreesPerSecond * delta, up);
    node().setPosition(hole + turn * moved);
    node().setRotation(turn * node().rotation());
}

}
