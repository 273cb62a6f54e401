/*
 * Measures frame by frame how well a player can follow the ball, and keeps the worst values of a
 * shot. begin() clears them before the part to be judged; look() then runs after a world frame,
 * while a camera sequence is current. It compares the frame with the one kept in last, adds the
 * frame's time to running streaks and hands on to followBall() and, for one kind of camera, to
 * lookAtFairway(). Cuts arrive between frames through an event, whose flag the next look() uses
 * up.
 */
#pragma once
#include "FilmedRound.h"
#include "camera/CameraGround.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

// What a player would see of the shots that are filmed.
struct FilmReport {
    explicit FilmReport(FilmedRound& round) : round(round) {
        eventBus().Subscribe<CameraCutToSequenceEvent>(&owner, [this](const auto&) { hasCut = true; });
    }

    struct Frame {
        Vec3 eye, ahead;
        bool isCut = false, isBallSeen = false, isBallHidden = false;
        std::string camera;
    };

    // Of one shot, in seconds and degrees a second.
    struct Shot {
        float longestUnseen = 0, fastestTurn = 0, longestHidden = 0, longestBehindTrees = 0;
        std::string unseenBy, turnedBy, joltedBy;
        float fastestLineup = 0;  // around a ball that rolls by the hole
        int wrongLenses = 0;
        float worstJolt = 0, joltAt = 0;
        int frames = 0, jolts = 0;  // the ball's step through the picture has changed by more than 10 pixels
        int fairwayFrames = 0, fairwayWithoutGround = 0, landingFrames = 0, landingSeen = 0;
    };

    // Emptying last keeps the first frame from being measured against the previous shot's final
    // one. hasCut stays: a cut announced before the first look() is used up there without effect.
    void begin() {
        shot = {};
        unseen = hidden = behindTrees = 0;
        last.reset();
        seenBefore.reset(), stepBefore.reset();
    }

    // typeid gives the class of the actual object, not of the base. look() compares the result
    // with fixed names, so a renamed class would silently drop out of those measurements.
    static std::string nameOf(const GolfCameraSequence& sequence) {
        const auto* known = findComponentClass(typeid(sequence));
        return known ? known->name : sequence.name();
    }

    bool isInPicture(const View& view, const Vec3& place) const {
        const Vec3 seen = view.toScreen(place);
        return seen.z > 0 && seen.x >= 0 && seen.y >= 0 && seen.x <= float(view.width) && seen.y <= float(view.height);
    }

    // The ray ends 0.3 feet before the place, so that ground right beneath it does not count: from
    // 10 feet away it covers 9.7. A place within half a foot is never blocked, which also keeps
    // the division away from zero.
    bool isBlocked(const Vec3& eye, const Vec3& place, LayerMask layers) const {
        const Vec3 way = place - eye;
        const float length = glm::length(way);
        ColliderHit hit;
        return length > 0.5f &&
               round.links.world.part<PhysicsScene>().rayCast(eye, way / length, length - 0.3f, layers, hit);
    }

    void look() {
        Ball& ball = round.ball;
        GolfCameraSequence& sequence = *round.cameras().CurrentSequence();
        const engine::Camera& camera = *sequence.Camera();
        const View view = camera.view();
        const float delta = round.links.world.time.delta;
        Frame now{camera.node().position(), camera.node().forward(), std::exchange(hasCut, false), false, false,
                  nameOf(sequence)};
        const Vec3 place = ball.position() + up * 0.1f;
        now.isBallSeen = isInPicture(view, place);
        now.isBallHidden = isBlocked(now.eye, place, GolfGameLayers::terrain());
        constexpr float farthestMove = 40;  // feet in a frame
        // An announced cut counts once the eye has moved more than 10 feet, an unannounced jump
        // beyond 40. A move of 25 feet is thus a cut with the event; without it, it is a move
        // whose turn is measured.
        now.isCut = last && glm::distance(now.eye, last->eye) > (now.isCut ? 10 : farthestMove);

        const bool isGone = ball.shotResultsData->isBallInCup || ball.shotResultsData->isBallInWater;
        // Trees do not enter here, as isBallHidden knows terrain alone. The streak falls to 0 as
        // soon as the ball is in sight, so two gaps of 0.3 seconds leave a longest of 0.3, not
        // 0.6.
        unseen = (now.isBallSeen && !now.isBallHidden) || isGone ? 0 : unseen + delta;
        hidden = !now.isBallHidden || isGone ? 0 : hidden + delta;
        const bool isBehindTree =
            !isGone && isBlocked(now.eye, place, GolfGameLayers::foliage() | maskOf(GolfGameLayers::trunks()));
        behindTrees = isBehindTree ? behindTrees + delta : 0;
        shot.longestBehindTrees = std::max(shot.longestBehindTrees, behindTrees);
        shot.longestHidden = std::max(shot.longestHidden, hidden);
        if (unseen > shot.longestUnseen) shot.longestUnseen = unseen, shot.unseenBy = now.camera;
        if (last && !now.isCut) {
            const float turn = angleBetween(last->ahead, now.ahead) / delta;
            if (turn > shot.fastestTurn) shot.fastestTurn = turn, shot.turnedBy = now.camera;
            if (now.camera == "BallHoleLineupCameraSequence") shot.fastestLineup = std::max(shot.fastestLineup, turn);
        }
        if (now.camera == "FairwayLocatorCameraSequence") lookAtFairway(view, camera);
        constexpr std::pair<const char*, float> lenses[] = {{"FairwayLocatorCameraSequence", 44},
                                                            {"DescentFollowCameraSequence", 46}};
        for (auto [name, field] : lenses)
            shot.wrongLenses += now.camera == name && std::abs(camera.field - field) > 0.1f;
        followBall(view, now.isCut || !now.isBallSeen);
        last = now;
    }

    // Does not look in the half second after the strike, nor when the ball bounces.
    void followBall(const View& view, bool isNew) {
        constexpr float strike = 0.5f, bounce = 0.1f, most = 10;  // seconds, pixels
        const Ball& ball = round.ball;
        bool isCalm = ball.isBallInMotion() && ball.replayElapsed > strike;
        if (ball.shotRecorder)
            for (const auto& collision : ball.shotRecorder->replay->collisions)
                isCalm &= std::abs(collision->time - ball.replayElapsed) > bounce;
        // A change takes three frames in a row: the first gives a place, the second a step, the
        // third a step to compare. After a cut the row begins again, since the ball's jump across
        // the picture is then the camera's doing.
        if (isNew) seenBefore.reset(), stepBefore.reset();
        const Vec2 seen(view.toScreen(ball.position()));
        const auto before = std::exchange(seenBefore, seen);
        if (!before) return;
        const Vec2 step = seen - *before;
        const auto last = std::exchange(stepBefore, step);
        if (!last || !isCalm) return;
        ++shot.frames;
        // Steps of (12, 0) and then (1, 0) pixels differ by 11, which is a jolt. A fast but even
        // ball gives 0.
        const float change = glm::distance(step, *last);
        shot.jolts += change > most;
        if (change > shot.worstJolt)
            shot.worstJolt = change, shot.joltAt = ball.replayElapsed,
            shot.joltedBy = nameOf(*round.cameras().CurrentSequence());
    }

    void lookAtFairway(const View& view, const engine::Camera& camera) {
        ++shot.fairwayFrames;
        bool hasGround = false;
        for (float across : {0.1f, 0.5f, 0.9f}) {
            const Ray ray = camera.ray({across * float(view.width), 2});
            ColliderHit hit;
            hasGround |= round.links.world.part<PhysicsScene>().rayCast(ray.origin, ray.direction, 3000,
                                                                        GolfGameLayers::terrain(), hit);
        }
        shot.fairwayWithoutGround += !hasGround;
        const auto& replay = *round.ball.shotRecorder->replay;
        const auto landing = replay.getFirstCollision();
        // With a landing at 6.2 seconds, the frames from 5.2 to 6.2 count. A shot without a
        // collision adds no landing frame.
        if (!landing || round.ball.replayElapsed > landing->time || round.ball.replayElapsed < landing->time - 1)
            return;
        ++shot.landingFrames;
        shot.landingSeen += isInPicture(view, landing->position) &&
                            !isBlocked(view.eye, landing->position + up * 0.5f, GolfGameLayers::terrain());
    }

    FilmedRound& round;
    Object owner;
    Shot shot;
    std::optional<Frame> last;
    std::optional<Vec2> seenBefore, stepBefore;
    float unseen = 0, hidden = 0, behindTrees = 0;
    bool hasCut = false;
};

}
