/*
 * Flies to the flag either by copying a film's first child node or by running a tween along a list
 * of points; Setup decides which, and Play relies on its choice. The film hands over with a glide
 * to the flag, the tween as soon as it comes near. Both meet in circleFlag, after which lateUpdate
 * moves the node and a timer raises the done event.
 */
#include "camera/repertoire/FlybySequence.h"

#include "camera/CameraGround.h"
#include "core/tasks/TaskManager.h"
#include "engine/animation/ClipPlayer.h"
#include "physics/course/CourseManager.h"

namespace Game {

static constexpr float nearFlag = 40;  // feet

// So far along the whole way, from 0 to 1.
static Vec3 pointAt(const std::vector<Vec3>& path, float length, float share) {
    float left = length * share;
    for (std::size_t i = 1; i < path.size(); ++i) {
        const float step = glm::distance(path[i - 1], path[i]);
        // For two segments of 50 feet and a share of 0.6, 60 feet are left at first and 10 after
        // the first segment, so the result lies 0.2 into the second. Repeated points have a step
        // of 0 and are passed over, as they would divide by zero.
        if (left <= step && step > 0) return mix(path[i - 1], path[i], left / step);
        left -= step;
    }
    // Reached when rounding leaves a little over after the last segment.
    return path.back();
}

void FlybySequence::Setup() {
    GolfCameraSequence::Setup();
    auto& courses = *CourseManager::instance();
    const Hole& hole = *courses.CurrentHole;
    const auto tee = std::size_t(std::max(GolfGameSettings::instance()->startingTee, 0));
    const Vec3 start = hole.Tees.at(tee)->position();
    flag = hole.CurrentPin() ? hole.CurrentPin()->position() : start;
    Node* found = courses.getCurrentHoleFlybyAnimationController();
    film = found ? found->get<ClipPlayer>() : nullptr;
    filmEye = film && !found->children().empty() ? found->children().front() : nullptr;
    // With a film the path stays empty, so nothing that indexes it may run.
    if (filmEye) return;
    path = pathOfHole(start);
    node().setPosition(path.front());
    // pathOfHole gives at least two points, a first one and the flag, so path[1] exists.
    node().setRotation(lookRotation(path[1] - path[0]));
}

std::vector<Vec3> FlybySequence::pathOfHole(const Vec3& tee) const {
    constexpr float aboveBoth = 50;  // feet
    std::vector<Vec3> points;
    if (const Node* own = CourseManager::instance()->CurrentHole->node().child("FlyByPath"))
        for (const Node* place : own->children()) points.push_back(place->position());
    if (!points.empty()) return points.push_back(flag), points;

    const Vec3 ahead = normalized(projectOnPlane(flag - tee, up));
    // Tee at 10 feet and flag at 30 give a height of 70. The whole is the level distance from tee
    // to flag, against which the places between are measured.
    const float height = (tee.y + flag.y) / 2 + aboveBoth, whole = glm::dot(flag - tee, ahead);
    auto along = [&](const Vec3& place) { return glm::dot(place - tee, ahead); };
    if (boundaryManager)
        for (const Vec2& middle : boundaryManager->GetOuterBoundaryCenterline()) {
            const Vec3 place(middle.x, height, middle.y);
            // Places behind the tee or beyond the flag would make the flight double back.
            if (along(place) > 0 && along(place) < whole) points.push_back(place);
        }
    // The centerline may come in another order; sorted by distance from the tee, the points lead
    // steadily towards the flag.
    std::ranges::sort(points, {}, along);
    points.insert(points.begin(), {tee.x, height, tee.z});
    points.push_back(flag);
    return MakeSmoothCurve(points, 1);
}

std::vector<Vec3> FlybySequence::MakeSmoothCurve(const std::vector<Vec3>& arrayToCurve, float smoothness) {
    const std::size_t count = arrayToCurve.size() * std::size_t(std::nearbyint(std::max(smoothness, 1.0f)));
    std::vector<Vec3> curve;
    for (std::size_t i = 0; i < count; ++i) {
        const float t = count > 1 ? float(i) / float(count - 1) : 0;
        auto points = arrayToCurve;
        for (std::size_t left = points.size(); left > 1; --left)
            for (std::size_t j = 0; j + 1 < left; ++j) points[j] = mix(points[j], points[j + 1], t);
        curve.push_back(points.front());
    }
    return curve;
}

void FlybySequence::Play() {
    if (filmEye) {
        // Subscribed before the film starts, so that its end can't be missed.
        film->onEnd.subscribe(this, [this] { glideToFlag(); });
        film->play();
    } else {
        CameraFade::fadeFromBlack().then(this, [this] { fly(); });
    }
}

void FlybySequence::fly() {
    constexpr float feetPerSecond = 90;
    float length = 0;
    for (std::size_t i = 1; i < path.size(); ++i) length += glm::distance(path[i - 1], path[i]);
    const float seconds = length / feetPerSecond, segments = float(path.size() - 1);
    // The last point is the flag itself, so the tween comes within nearFlag at its end at the
    // latest. Killing it there keeps later steps from pulling the node off the circle or starting
    // the timer again.
    auto move = [this, length](float share) {
        playTweensSeparately ? flySegment(share) : flyPath(length, share);
        if (glm::distance(node().position(), flag) > nearFlag) return;
        flight.kill();
        circleFlag();
    };
    // Separately, the tween counts segments: 900 feet with four points run from 0 to 3 in 10 * 3 /
    // 4 = 7.5 seconds, 2.5 for each. It stays linear because flySegment eases within each segment.
    // Otherwise it runs from 0 to 1 in 10 seconds, eased as a whole.
    const float end = playTweensSeparately ? segments : 1,
                time = playTweensSeparately ? seconds * segments / float(path.size()) : seconds;
    flight = tween(this, 0.0f, end, Seconds(time), std::move(move))
                 .ease(playTweensSeparately ? Ease::linear : Ease::inOutSine);
}

// 2.5 is the middle of the third segment. Shortly before its end the view turns to the next one.
void FlybySequence::flySegment(float way) {
    constexpr float lookAhead = 0.1f;  // of a segment
    // At the very end way equals the number of segments; the limit keeps i on the last one, with a
    // share of 1.
    const std::size_t i = std::min(std::size_t(way), path.size() - 2);
    const float share = eased(Ease::inOutSine, way - float(i));
    node().setPosition(mix(path[i], path[i + 1], share));
    // At a share of 0.9 this is 0.1, so the view aims a tenth into the next segment. At 1 it looks
    // along that segment already, which is how the next one begins, so the view doesn't jump at
    // the point.
    const float next = std::max(share + 2 * lookAhead - 1, 0.0f);
    lookAt(next > 0 && i + 2 < path.size() ? mix(path[i + 1], path[i + 2], next)
                                           : mix(path[i], path[i + 1], std::min(share + lookAhead, 1.0f)));
}

void FlybySequence::flyPath(float length, float share) {
    constexpr float lookAhead = 0.1f;  // of the way
    node().setPosition(pointAt(path, length, share));
    lookAt(pointAt(path, length, std::min(share + lookAhead, 1.0f)));
}

void FlybySequence::lookAt(const Vec3& place) {
    // At the end of the path the place looked at is where the node stands; without a direction the
    // last view is kept.
    if (const Vec3 ahead = normalized(place - node().position()); ahead != Vec3(0))
        node().setRotation(lookRotation(ahead));
}

// To the side from which the film has come.
void FlybySequence::glideToFlag() {
    constexpr float above = 45, duration = 3;  // degrees, seconds
    film->onEnd.unsubscribe(this);
    const Vec3 side = normalized(projectOnPlane(node().position() - flag, up));
    // Forty feet at 45 degrees are about 28 feet out and 28 up.
    moveTo({flag + raised(side, above) * nearFlag, flag, CameraFOV()}, duration)
        .finally(this, [this] { circleFlag(); })
        .orTold();
}

void FlybySequence::circleFlag() {
    constexpr float duration = 10;  // seconds of real time
    isCircling = true;
    AutoPromiseTimer::instance()->WaitFor(duration).then(this, [this] {
        // The timer goes on after a cancel, so the flag is asked when it fires.
        if (!sequenceCancelled) RaiseDoneEvent();
    });
}

void FlybySequence::lateUpdate() {
    constexpr float degreesPerSecond = 10;
    // Circling goes before the film. When neither holds, the node is left to the tween or the
    // glide.
    if (isCircling) {
        const Quat turn = rotation(degreesPerSecond * world().time.delta, up);
        node().setPosition(flag + turn * (node().position() - flag));
        node().setRotation(lookRotation(flag - node().position()));
    } else if (film && filmEye && film->isPlaying()) {
        node().setPosition(filmEye->position());
        node().setRotation(filmEye->rotation());
    }
}

}
