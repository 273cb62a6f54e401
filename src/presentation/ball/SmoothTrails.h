#pragma once
#include "engine/describe/Fields.h"
#include "engine/math/Curve.h"
#include "engine/picture/LineRenderer.h"
#include "physics/shots/ShotReplayDataModel.h"

namespace Game {

using namespace engine;

// How closely a trail follows the flight. A new point comes when one of these is reached.
struct BallTrailResolution {
    int maxLinePoints = 300;      // the ball's own place included
    float maxSegmentLength = 4;   // feet
    float maxDegreeAngle = 10;    // of a turn
    float minTimeOffset = 0.01f;  // seconds between two points, at least

    static void describe(auto& f) {
        f("maxLinePoints", &BallTrailResolution::maxLinePoints);
        f("maxSegmentLength", &BallTrailResolution::maxSegmentLength);
        f("maxDegreeAngle", &BallTrailResolution::maxDegreeAngle);
        f("minTimeOffset", &BallTrailResolution::minTimeOffset);
    }
};

// Seconds; widths in units of the screen, so that the line is seen from any distance.
struct BallTrailScriptableData {
    BallTrailResolution resolution;
    float trailLifeTime = 2;  // how much of the flight a line behind the ball shows
    float trailFadeTime = 2;  // of a whole line, after the ball has stopped
    float width = 12, puttWidth = 6, hem = 1.6f;
    Curve animationCurve;  // of the width, from the ball to the tail
    Gradient gradient;

    static void describe(auto& f) {
        f("resolution", &BallTrailScriptableData::resolution);
        f("trailLifeTime", &BallTrailScriptableData::trailLifeTime);
        f("trailFadeTime", &BallTrailScriptableData::trailFadeTime);
        f("width", &BallTrailScriptableData::width);
        f("puttWidth", &BallTrailScriptableData::puttWidth);
        f("hem", &BallTrailScriptableData::hem);
        f("animationCurve", &BallTrailScriptableData::animationCurve);
        f("gradient", &BallTrailScriptableData::gradient);
    }
};

// Turns the record of a shot into a smooth line through the flight, once in each fixed step: it is the same line at any
// frame rate. Its head is where its node is drawn. The variants decide which points are held.
class SmoothRendererBase : public LineRenderer {
public:
    void apply(const BallTrailScriptableData& settings);
    void setTrailTime(float seconds) { trailTime = seconds; }
    void clearPoints();

    virtual void updateFromReplay(const ShotReplayDataModel& replay, const Vec3& position, float time) = 0;
    virtual void updateWhileStopped() {}

    // On the smooth way through the recorded places; none where the record has no two moments on each side.
    static std::optional<Vec3> getLinePositionAtTime(const ShotReplayDataModel& replay, float time);

    void draw(Scenery& scenery, const View& view, DrawList& list) override;

protected:
    struct SmoothedPt {
        Vec3 position;
        float time = 0;
        bool isImpact = false;
    };
    void addLinePosition(const SmoothedPt& point);
    // The path from the newest point to `targetPos`, where the ball is at `targetTime`.
    void determineNewPoints(const ShotReplayDataModel& replay, const Vec3& head, const Vec3& targetPos,
                            float targetTime);
    void buildLine(const Vec3& head);

    std::vector<SmoothedPt> pts;  // the oldest first
    BallTrailResolution resolution;
    float trailTime = 0;

private:
    float shareOfNextSegment(const Vec3& head, const Vec3& targetPos) const;
    void addNewPointsIfNeeded(const ShotReplayDataModel& replay, const Vec3& head, const Vec3& targetPos,
                              float targetTime);
    float minDotProduct = 0.985f;
    float lastAddedPositionTime = 0;
    int lastSnapshotIdx = -1;
};

// Only the last moments of the flight: the tail chases the ball, and fades once that rests.
class SmoothTrailRenderer final : public SmoothRendererBase {
public:
    void updateFromReplay(const ShotReplayDataModel& replay, const Vec3& position, float time) override;
    void updateWhileStopped() override;

private:
    void pointsFollowHead(const ShotReplayDataModel& replay, const Vec3& position, float time);
    void mergeCrowdedPoints();
};

// The whole flight.
class SmoothLineRenderer final : public SmoothRendererBase {
public:
    void updateFromReplay(const ShotReplayDataModel& replay, const Vec3& position, float time) override;
};

}
