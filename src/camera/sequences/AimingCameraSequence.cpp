#include "camera/sequences/AimingCameraSequence.h"

#include "camera/CameraGround.h"
#include "camera/GolfCameraManager.h"
#include "engine/math/Functions.h"
#include "physics/course/CourseManager.h"

namespace Game {

void AimingCameraSequence::Setup() {
    GolfCameraSequence::Setup();
    CamProperties view;
    if (golfer->isPutting()) {
        view = overBallToHole();
    } else {
        if (!restoreAimingCameraInfo || !aimingCameraInfo) aimingCameraInfo = overBallAndAim();
        view = {aimingCameraInfo->first, aimingCameraInfo->first + aimingCameraInfo->second};
    }
    view.fov = GolfCameraManager::tuning().AimingCameraFov();
    forceFade = true;
    raiseDoneAfter(transitionTo(view, transitionTime(), transitionType));
}

// 1 on the tee, 0 in the hole.
float AimingCameraSequence::shareOfHole() const {
    const Hole* hole = CourseManager::instance() ? CourseManager::instance()->CurrentHole.get() : nullptr;
    const auto& settings = *GolfGameSettings::instance();
    const auto tee = std::size_t(std::max(settings.startingTee, 0)),
               pin = std::size_t(std::max(settings.startingPin, 0));
    if (!hole || tee >= hole->Tees.size() || pin >= hole->Pins.size()) return 1;
    const Vec3 cup = hole->Pins[pin]->position();
    const float whole = glm::distance(hole->Tees[tee]->position(), cup);
    return whole > 0 ? glm::clamp(glm::distance(ball->position(), cup) / whole, 0.0f, 1.0f) : 1;
}

// The buttons would lie over the ball in many views from the tee: then the view tilts down, and goes back as far as it
// takes to keep the aim below the figures.
static Pair<Vec3, Vec3> overButtons(Vec3 eye, Vec3 ahead, const Vec3& ball, const Vec3& aim, float aspect) {
    constexpr float buttons = 340, leastHeight = 1920, canvasWidth = 1080;  // units of the screen
    constexpr float belowFigures = 0.42f, hair = 0.01f;                     // heights in the picture, -1 to 1
    constexpr float steepest = 84;                                          // degrees below the level
    constexpr int mostSteps = 20;
    const float step = 0.04f * glm::distance(eye, aim);
    const float field = GolfCameraManager::tuning().AimingCameraFov(), half = tangent(field / 2 * degrees);
    const float lowest = 2 * buttons / std::max(canvasWidth / aspect, leastHeight) - 1;
    const auto heightOf = [&](const Vec3& place) {
        const auto seen = placeInPicture({eye, lookRotation(ahead), field, {}}, place, aspect);
        return seen ? seen->y : -1;
    };
    const auto isBallFree = [&] { return heightOf(ball) >= lowest - hair; };
    const auto areBothFree = [&] { return isBallFree() && heightOf(aim) < belowFigures; };
    if (isBallFree()) return {eye, ahead};
    for (int i = 0; i < mostSteps && !areBothFree(); ++i) {
        const float tooLow = (arcTangent(lowest * half) - arcTangent(heightOf(ball) * half)) * toDegrees;
        const float down = arcSine(glm::clamp(-ahead.y, -1.0f, 1.0f)) * toDegrees;
        ahead = raised(ahead, -std::min(tooLow, std::max(steepest - down, 0.0f)));
        if (!areBothFree()) eye -= ahead * step;
    }
    return {eye, ahead};
}

Pair<Vec3, Vec3> AimingCameraSequence::overBallAndAim() const {
    struct Range {
        float atHole, onTee;
    };
    constexpr Range aside{7, 10}, away{1.7f, 1.9f};  // degrees; half distances from ball to aim
    // From so high above, a wide picture is a map with a ribbon in it: there the eye stands where it sees the sky, too.
    constexpr float uprightTee = 50, wideTee = 27;
    const Range above{20, lerp(uprightTee, wideTee, wideness(aspect()))};
    const float share = shareOfHole();
    auto at = [share](Range range) { return lerp(range.atHole, range.onTee, share); };
    const Vec3 from = ball->position(), aim = golfer->shotSetupData->aimPosition, middle = (from + aim) / 2.0f;
    const Vec3 back = rotation(at(aside), up) * normalized(from - aim);
    Vec3 eye = middle + normalized(raised(back, at(above))) * (at(away) * glm::distance(middle, from));
    eye = moveAboveTerrain(eye, eye);
    return overButtons(eye, normalized(middle - eye), from, aim, aspect());
}

CamProperties AimingCameraSequence::overBallToHole() const {
    struct Place {
        float away, above;  // feet from the ball; degrees over the level
    };
    constexpr Place usual{5.65f, 45}, besideHole{4.47f, 38.3f};
    constexpr float near = 6;  // feet between ball and hole
    const Vec3 from = ball->position(), hole = ball->holePosition, back = normalized(projectOnPlane(from - hole, up));
    const Place& place = ball->distanceToHole() < near ? besideHole : usual;
    return {from + raised(back, place.above) * place.away, hole};
}

}
