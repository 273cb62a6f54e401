/*
 * Searches for a camera place behind the ball from which both the ball and a target can be seen.
 * Candidates come from `fromBehind`, which aims the eye so that the ball lands at a chosen height
 * in the picture, and `shows` tests them against the picture's borders and the ground. `toOneOf`
 * and `toCup` differ in the order of their candidates and in what they return when none will do.
 */
#include "camera/ViewOverBall.h"

#include "camera/CameraGround.h"
#include "engine/math/Functions.h"
#include "physics/ground/Cup.h"
#include "presentation/ball/BallContactShadowHandler.h"

namespace Game {

namespace {

constexpr float lowestThird = -0.34f, belowFigures = 0.66f;  // height in the picture, as placeInPicture has it
constexpr float aboveStrip = -0.29f;   // so all of the strip down which a swing is pulled is seen: 653 units of 1920
constexpr float usualAngle = 16.787f;  // degrees above the ball, of the standard view
constexpr float leastAbove = 0.9f;     // feet above the ground

Vec3 levelWay(const Vec3& from, const Vec3& to) { return normalized(projectOnPlane(to - from, up)); }

}

bool ViewOverBall::shows(const CamProperties& view, const Vec3& place, float beside) const {
    const CameraPose pose{view.position, lookRotation(view.lookAtPosition - view.position), view.fov, {}};
    const auto seen = placeInPicture(pose, place, aspect);
    return seen && std::abs(seen->x) < 0.95f - beside && seen->y > -0.95f && seen->y < belowFigures &&
           !CameraGround::hides(view.position, place);
}

CamProperties ViewOverBall::fromBehind(const Vec3& ahead, float distance, float angle, float placeOfBall) const {
    const Vec3 eye = ball + aside + raised(-ahead, angle) * distance;
    // The angle between the middle of the view and the ball. At a field of 60 degrees and a place
    // of -0.29 it is 9.5, so an eye 16.8 degrees above the ball looks down by 7.3.
    const float below = arcTangent(-placeOfBall * tangent(standard.fov / 2 * degrees)) * toDegrees;
    return {eye, eye + raised(ahead, below - angle) * distance, standard.fov};
}

CamProperties ViewOverBall::toOneOf(const std::vector<Vec3>& targets) const {
    // Feet from the ball.
    constexpr float nearest = 4.5f, farthest = 90, step = 1.25f;
    constexpr float stepUp = 3;              // degrees above it
    constexpr float heights[] = {0, 7, 15};  // feet: where no place will do, at least the flag or what stands there
    const Vec3 ahead = levelWay(standard.position, ball);
    // All eyes are tried for the targets' ground before any for what stands 7 feet above it, and
    // so on.
    for (const float height : heights) {
        auto isGood = [&](const CamProperties& view) {
            // Looking from an eye lowered by the grass is the same as looking over it. If that eye
            // is in the ground, the real one is within the grass.
            const Vec3 lowered = view.position - up * grass;
            if (!shows(view, ball, besideBall) || (grass > 0 && CameraGround::heightAbove(lowered).value_or(0) <= 0))
                return false;
            return std::any_of(targets.begin(), targets.end(), [&](const Vec3& target) {
                const Vec3 top = target + up * height;
                return shows(view, top) && !CameraGround::hides(lowered, top);
            });
        };
        std::optional<CamProperties> found;
        auto isFoundAt = [&](float distance, float from) {
            // Flat angles come first, so the eye rises no more than it must.
            for (float angle = from; angle < steepest && !found; angle += stepUp) {
                const CamProperties view = fromBehind(ahead, distance, angle, aboveStrip);
                const auto above = CameraGround::heightAbove(view.position);
                if (above && *above > leastAbove && isGood(view)) found = view;
            }
            return found.has_value();
        };
        // From the lookout inwards: 20 feet, then 16, 12.8 and so on down to 4.5. It goes before
        // the standard view, which would otherwise win wherever it is good.
        if (lookout)
            for (float distance = lookout->distance; distance > nearest; distance /= step)
                if (isFoundAt(distance, lookout->angle)) return *found;
        if (isGood(standard)) return standard;
        for (float distance = nearest; distance < farthest; distance *= step)
            if (isFoundAt(distance, usualAngle)) return *found;
    }
    return standard;
}

CamProperties ViewOverBall::toCup(const Vec3& cup) const {
    constexpr float flattest = 0.18f, lowestCup = 0.008f;  // its height: in widths, or in pictures
    constexpr float farthest = 60, step = 1.04f;           // feet from the ball
    // This `steepest` hides the member of that name, whose limit doesn't count here.
    constexpr float usualDistance = 3.239f, usualPlace = -0.25f, steepest = 26, untilSteepest = 3;  // usual distances
    const Vec3 ahead = levelWay(ball, cup);
    auto isEllipse = [&](const Vec3& eye) {
        // How flat the cup looks, as height to width: 0.18 for an eye 1.8 feet above it and 10
        // feet away.
        const float far = glm::distance(eye, cup), flat = (eye.y - cup.y) / far;
        const float height = Cup::radius * flat / (far * tangent(standard.fov / 2 * degrees));
        return flat >= flattest || height >= lowestCup;
    };
    if (isEllipse(standard.position) && shows(standard, ball) && !CameraGround::hides(standard.position, cup))
        return standard;
    CamProperties view = standard;
    for (float distance = usualDistance; distance < farthest; distance *= step) {
        // Angle and place change together until 9.7 feet and then stay. At twice the usual
        // distance the share is 0.5: 21.4 degrees, with the ball at -0.295.
        const float share = std::min((distance / usualDistance - 1) / (untilSteepest - 1), 1.0f);
        view = fromBehind(ahead, distance, lerp(usualAngle, steepest, share), lerp(usualPlace, lowestThird, share));
        const auto above = CameraGround::heightAbove(view.position);
        if (above && *above > leastAbove && isEllipse(view.position) && shows(view, ball) && shows(view, cup)) break;
    }
    // If no place passed, this is the farthest one tried, not the standard view.
    return view;
}

CamProperties withDrawnBall(CamProperties view, const Ball& ball) {
    const Vec3 off = BallContactShadowHandler::seenPlace(ball) - ball.position();
    // The same shift for both keeps the direction of the view.
    view.position += off;
    view.lookAtPosition += off;
    return view;
}

}
