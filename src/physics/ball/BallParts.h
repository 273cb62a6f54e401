#pragma once
#include <optional>
#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Object.h"

namespace engine {
class MeshRenderer;
}

// Interfaces to what the visible ball uses but does not own: its trail, its marks on the ground, its detail levels. The
// classes that draw these implement them; any may be missing.
namespace Game {

using namespace engine;

class ShotReplayDataModel;

enum class TrailHandleMethod { NotSetup, FollowBall, TraceEntireTrail };
enum class TrailType { Player, Opponent };

struct BallTrailApi {
    virtual ~BallTrailApi() = default;
    virtual void updateFromReplay(const ShotReplayDataModel& replay, const Vec3& replayPos, float replayTime) = 0;
    virtual void updateWhileStopped() = 0;
    virtual void onBallStopped() = 0;
    virtual void changeBallTrailBasedOnCarryTime() = 0;
    virtual void setTrailProperties(TrailHandleMethod newMethod, TrailType type) = 0;
};

// Marks on the ground: told when the ball is put somewhere else.
struct BallGroundMarkApi {
    virtual ~BallGroundMarkApi() = default;
    virtual void onBallMoved(const Vec3& from, const Vec3& to) = 0;
};

struct BallGroundRaytracerApi {
    virtual ~BallGroundRaytracerApi() = default;
    virtual std::optional<float> getGroundDistanceWithinTime(float maxAge, float traceRange) = 0;
};

struct BallDetailApi {
    virtual ~BallDetailApi() = default;
    virtual void forceLODOverride(int level) = 0;
    virtual void clearForcedLOD(bool recalculateNewLOD) = 0;
};

// The models of all ball designs.
struct BallModelsApi {
    virtual ~BallModelsApi() = default;
    virtual MeshRenderer* getMeshRenderer(const std::string& ballId) = 0;  // or none
    virtual void preload(const std::string& ballId) = 0;                   // once; again it does nothing
};

// A part of the world: the class that keeps the ball designs puts itself here.
struct BallModels {
    Ref<BallModelsApi> api;
};

}
