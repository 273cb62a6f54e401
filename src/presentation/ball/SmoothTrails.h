#pragma once
#include "engine/picture/LineRenderer.h"
#include "physics/shots/ShotReplayDataModel.h"
#include "presentation/ball/BallTrailSettings.h"

namespace Game {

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
