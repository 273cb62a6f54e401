/*
 * Builds the line behind a ball from the recorded moments of a shot. In each step a variant's
 * updateFromReplay passes a time to determineNewPoints, which adds a recorded place and then
 * places on a spline until the segments are short and straight enough. buildLine copies the held
 * points behind the head, newest first, and draw moves that head to the node. The trail variant
 * also shifts its points towards the ball's time; the line variant leaves them where they are.
 * Call clearPoints before a record whose times start again, since times up to the last added one
 * are refused.
 */
#include "presentation/ball/SmoothTrails.h"

#include "engine/math/Functions.h"
#include "engine/math/Palette.h"
#include "engine/world/World.h"
#include "presentation/course/GroundMarks.h"
#include "presentation/rendering/GolfRenderQualityManager.h"

namespace Game {

namespace {

const Color trailColor = Color::rgb(0xF8C355);

// Four moments of a record around a time; the running simulation stands in for what has not been recorded yet.
struct NearbySnapshotPoints {
    // The record must have a moment at `index`, as s1 is read without a check. At the first moment
    // s0 and s1 are the same.
    NearbySnapshotPoints(const ShotReplayDataModel& replay, int index) {
        const SnapshotList& all = replay.snapshots;
        const int count = int(all.size());
        auto take = [&](int at, const SnapshotData* before) -> const SnapshotData* {
            if (at < count) return all[std::size_t(at)].get();
            // Nothing follows an End. If s2 is already the live moment, s3 becomes the same one.
            if (!replay.liveshot || !before || before->type == SnapshotType::End) return nullptr;
            // Asked for once, and held in `live` because s2 and s3 are bare pointers to it.
            if (!live) live = replay.liveshot();
            return live.get();
        };
        s0 = all[std::size_t(std::max(index - 1, 0))].get();
        s1 = all[std::size_t(index)].get();
        s2 = take(index + 1, s1);
        s3 = s2 ? take(index + 2, s2) : nullptr;
        if (!s3) s3 = s2;
    }

    bool hasValidPoints() const { return s2; }
    float length() const { return s2 ? glm::distance(s1->position, s2->position) : 0; }
    Vec3 at(float time) const {
        // A Catmull-Rom spline, which meets p1 at t = 0 and p2 at t = 1. With s1 at 1.0 and s2 at
        // 1.2 seconds, time 1.05 gives t = 0.25. Needs hasValidPoints().
        const float t = glm::clamp((time - s1->time) / std::max(s2->time - s1->time, 0.001f), 0.0f, 1.0f);
        const Vec3 &p0 = s0->position, &p1 = s1->position, &p2 = s2->position, &p3 = s3->position;
        return 0.5f * (2.0f * p1 + (p2 - p0) * t + (2.0f * p0 - 5.0f * p1 + 4.0f * p2 - p3) * (t * t) +
                       (-p0 + 3.0f * p1 - 3.0f * p2 + p3) * (t * t * t));
    }

    const SnapshotData *s0, *s1, *s2, *s3;
    std::shared_ptr<SnapshotData> live;
};

}

void SmoothRendererBase::apply(const BallTrailScriptableData& settings) {
    resolution = settings.resolution;
    // A sharper turn has a smaller cosine: 10 degrees give 0.985, and dot products below that ask
    // for more points.
    minDotProduct = glm::clamp(cosine(resolution.maxDegreeAngle * degrees), 0.0f, 1.0f);
    ownMaterial().setColor("color", trailColor);
    width = 0;
    leastWidth = settings.width;
    widths = settings.animationCurve;
    colors = settings.gradient;
    hem = settings.hem;
    isOld = true;
}

void SmoothRendererBase::clearPoints() {
    clear();
    pts.clear();
    lastAddedPositionTime = 0;
    lastSnapshotIdx = -1;
}

std::optional<Vec3> SmoothRendererBase::getLinePositionAtTime(const ShotReplayDataModel& replay, float time) {
    const NearbySnapshotPoints near(replay, replay.getSnapshotIndexAtTime(time));
    return near.hasValidPoints() ? std::optional(near.at(time)) : std::nullopt;
}

// Between its steps the ball is drawn further on than it is.
void SmoothRendererBase::draw(Scenery& scenery, const View& view, DrawList& list) {
    if (!line.empty() && line[0] != node().position()) {
        line[0] = node().position();
        isOld = true;
    }
    values.set("head", Vec4(node().position(), GroundMarks::Ball().radius));
    values.set("leastHead", GroundMarks::leastBallRadius);
    const auto* quality = GolfRenderQualityManager::instance();
    if (!quality || !quality->enableTrailHardLimit()) return LineRenderer::draw(scenery, view, list);
    constexpr float evenWidth = 0.11f;  // feet
    // These are copies, put back after drawing, because the fixed steps do not set the widths
    // again.
    const auto usual = std::tuple(width, leastWidth, widths);
    width = evenWidth, leastWidth = 0, widths = {};
    LineRenderer::draw(scenery, view, list);
    std::tie(width, leastWidth, widths) = usual;
}

void SmoothRendererBase::addLinePosition(const SmoothedPt& point) {
    // The head counts too: with a limit of 300, 299 points are held, and then the oldest goes for
    // each new one.
    if (!pts.empty() && int(pts.size()) + 1 >= resolution.maxLinePoints) pts.erase(pts.begin());
    pts.push_back(point);
    lastAddedPositionTime = point.time;
}

void SmoothRendererBase::determineNewPoints(const ShotReplayDataModel& replay, const Vec3& head, const Vec3& targetPos,
                                            float targetTime) {
    if (targetTime <= 0 || targetTime <= lastAddedPositionTime) return;
    const int index = replay.getSnapshotIndexAtTime(targetTime);
    // A recorded moment is added once, at its exact place. If the index jumps by more than one,
    // the moments between are left out.
    if (index != lastSnapshotIdx) {
        lastSnapshotIdx = index;
        const SnapshotData& snapshot = replay[index];
        addLinePosition({snapshot.position, snapshot.time, snapshot.type == SnapshotType::Collision});
    }
    addNewPointsIfNeeded(replay, head, targetPos, targetTime);
}

// How much of the way from the newest point to the target one segment may cover: less where the ball is far away or has
// turned. 1 or more if the line needs no further point yet.
float SmoothRendererBase::shareOfNextSegment(const Vec3& head, const Vec3& targetPos) const {
    const SmoothedPt& last = pts.back();
    // With 10 feet to go and 4 allowed, the share is 0.4.
    const float share = resolution.maxSegmentLength / std::max(glm::distance(last.position, targetPos), 0.001f);
    const bool isAcrossBounce =
        last.isImpact || (pts.size() > 1 && pts[pts.size() - 2].isImpact);  // there it has a corner
    if (pts.size() < 2 || isAcrossBounce) return share;
    const Vec3 before = normalized(last.position - pts[pts.size() - 2].position),
               ahead = normalized(head - last.position);
    const float turn = glm::dot(before, ahead);
    // A turn of 20 degrees where 10 are allowed gives 0.015 / 0.060, so about a quarter of the
    // way.
    return turn < minDotProduct ? std::min(share, (1 - minDotProduct) / std::max(1 - turn, 0.01f)) : share;
}

void SmoothRendererBase::addNewPointsIfNeeded(const ShotReplayDataModel& replay, const Vec3& head,
                                              const Vec3& targetPos, float targetTime) {
    constexpr int mostAtOnce = 50;
    for (int i = 0; i < mostAtOnce && !pts.empty(); ++i) {
        const float share = shareOfNextSegment(head, targetPos), since = pts.back().time;
        // From 1.0 to 1.1 seconds a share of 0.4 gives 1.04, and the next round measures again
        // from there. The least offset keeps time moving when the share is tiny.
        const float next = since + std::max(share * (targetTime - since), resolution.minTimeOffset);
        if (share >= 1 || next > targetTime) return;
        const auto place = getLinePositionAtTime(replay, next);
        if (!place) return;
        addLinePosition({*place, next});
    }
}

// The smooth way runs a little ahead of the ball where the record has few moments: the line does not go there and back.
void SmoothRendererBase::buildLine(const Vec3& head) {
    auto isAhead = [&head](const SmoothedPt& point, const SmoothedPt& before) {
        return !point.isImpact && glm::dot(point.position - head, point.position - before.position) > 0;
    };
    // Points beyond the head are left out of the line but stay in pts, and the oldest is kept in
    // any case. With points at 0 and 5 feet and the head at 4, (5 - 4) * 5 is above 0, so the
    // second is skipped.
    auto newest = pts.rbegin();
    while (pts.rend() - newest > 1 && isAhead(*newest, newest[1])) ++newest;
    line.clear();
    line.push_back(head);
    for (; newest != pts.rend(); ++newest) line.push_back(newest->position);
    isOld = true;
}

void SmoothTrailRenderer::mergeCrowdedPoints() {
    for (std::size_t i = 0; i + 1 < pts.size(); ++i) {
        SmoothedPt &point = pts[i], next = pts[i + 1];
        // A gap below zero counts as crowded too: a shifted point can be later than a recorded
        // moment added after it.
        if (next.time - point.time >= resolution.minTimeOffset) continue;
        point = {(point.position + next.position) / 2.0f, (point.time + next.time) / 2,
                 point.isImpact || next.isImpact};
        pts.erase(pts.begin() + std::ptrdiff_t(i) + 1);
    }
}

void SmoothTrailRenderer::pointsFollowHead(const ShotReplayDataModel& replay, const Vec3& position, float time) {
    mergeCrowdedPoints();
    // Where trailTime is 100 steps long, the share is 0.01: a point 1 second behind is 0.99 behind
    // after the step. Gaps shrink likewise, which is why points must be merged.
    const float share = glm::clamp(FrameTime::fixedStep / std::max(trailTime, 0.01f), 0.0f, 1.0f);
    for (SmoothedPt& point : pts) {
        point.time += share * (time - point.time);
        // Reading the place again at the new time keeps the tail on the flight's path instead of
        // cutting its corners.
        const auto smooth = getLinePositionAtTime(replay, point.time);
        point.position = smooth ? *smooth : point.position + share * (position - point.position);
    }
}

void SmoothTrailRenderer::updateFromReplay(const ShotReplayDataModel& replay, const Vec3& position, float time) {
    if (!isEnabled()) return;
    if (pts.empty()) addLinePosition({position, 0});
    // Old points move before new ones are added, so a new point is not shifted in its first step.
    pointsFollowHead(replay, position, time);
    determineNewPoints(replay, position, getLinePositionAtTime(replay, time).value_or(position), time);
    buildLine(position);
    opacity = 1;
}

void SmoothTrailRenderer::updateWhileStopped() {
    constexpr float fadePerSecond = 0.8f;
    if (!isEnabled() || pts.empty()) return;
    opacity -= fadePerSecond * FrameTime::fixedStep;
    // From full opacity this takes 1.25 seconds. Afterwards the renderer is disabled, and
    // updateFromReplay does nothing until it is enabled again.
    if (opacity >= 0) return;
    clearPoints();
    setEnabled(false);
}

void SmoothLineRenderer::updateFromReplay(const ShotReplayDataModel& replay, const Vec3& position, float time) {
    constexpr float behind = 0.1f;  // seconds
    if (!isEnabled()) return;
    // The points stay 0.1 seconds behind the head, so none are added until the shot is older than
    // that.
    determineNewPoints(replay, position, position, time - behind);
    if (!pts.empty()) buildLine(position);
}

}
