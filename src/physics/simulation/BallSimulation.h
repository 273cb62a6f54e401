#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Event.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Surroundings.h"
#include "engine/random/Random.h"
#include "physics/ground/Cup.h"
#include "physics/ground/PhysicsTuning.h"
#include "physics/shots/ShotSetupDataModel.h"
#include "physics/simulation/BallSimData.h"

namespace Game {

class ShotRecorder;
class SimulationDrawing;

// What a simulation needs to know of a material that the ball touches, worked out once.
struct ContactSurface {
    TerrainType type = TerrainType::Tee;
    const TerrainParameters* terrain = nullptr;
    bool isWater = false, isGreen = false;
    bool isSmooth = false;  // the blended normals of its mesh count, not those of single triangles
    bool isKnown = false;
};

// One for each simulation. Must not outlive the tuning data.
class ContactSurfaces {
public:
    explicit ContactSurfaces(std::shared_ptr<const PhysicsTuning> tuning) : tuning(std::move(tuning)) {}
    const ContactSurface& of(const PhysicMaterial* material);

private:
    std::shared_ptr<const PhysicsTuning> tuning;
    // By the material's number + 1, the first for colliders without one; never move.
    std::deque<ContactSurface> surfaces;
};

// The contact of a step. What it names is copied: the collider itself may be gone when somebody looks.
struct ModifiableHitInfo {
    Vec3 normal, point;
    float distance = 0;  // along the sweep
    const PhysicMaterial* material = nullptr;
    const ContactSurface* surface = nullptr;  // none without a collider
    Ref<Object> transform;                    // what was hit
    int layer = 0;
};

struct CollisionResult {
    bool hitSomething = false;
    ModifiableHitInfo final;
    Vec3 restPos;  // where the step ends
    Vec3 newPos;
};

struct BallSimulationCollide {
    float magnitude;  // feet per second, after the step of the contact
    const PhysicMaterial* material;
    Ref<Object> transform;  // may own many colliders: all trees of a hole have one
    int layer = 0;          // of the collider itself: a trunk, the flag, the water
};

// The path of one shot, in fixed steps from the launch to rest. The single source of a ball's motion: balls, computer
// golfers, searches and previews all run one. The same shot over the same course gives the same bits on every machine,
// whatever the frames and threads; leaves too deflect it by numbers that come from its launch. Feet, seconds; y is up.
class BallSimulation : public Object {
public:
    static constexpr float ROLL_TRANSITION_MIN_VELOCITY = 2;
    static constexpr float MIN_DIST_SQR_FROM_CUP_TO_USE_WEIGHTED_NORMAL = 1;
    static constexpr float VERTICAL_FALL_THROUGH_WORLD_THRESHOLD = -2000;
    static constexpr float CONTACT_OFFSET = 0.01f;  // kept between ball and ground
    static constexpr float SINK_DOT_PRODUCT_THRESHOLD = 0.1f;

    // `reason` shows in logs. Takes the current world's course. Throws std::logic_error for a step of 0, and
    // for virtual ground without a course override unless only the first bounce is asked for.
    BallSimulation(std::string reason, const Vec3& pos, const BallSimConfig& config, const Vec3& holePos,
                   std::shared_ptr<ShotSetupDataModel> shotSetupData, std::vector<Vec3> allPinPositions = {});
    ~BallSimulation() override;

    const std::string simReason;
    const BallSimConfig simConfig;
    const std::shared_ptr<ShotSetupDataModel> shotSetupData;
    const std::vector<Vec3> pinPositions;
    const Vec3 startPos, holePos;
    ShotImpulseSpin shotImpulseAndSpin;
    Vec3 startVel, startSpin;
    bool assistAim = false;

    BallSimData curState, lastState;
    std::vector<BallSimData> ballSimData;  // each step, in debug mode
    CollisionResult collResult;
    BallSimStop stopReason = BallSimStop::None;
    float elapsed = 0;  // simulated seconds
    bool slideEnded = false;
    bool wasOverCup = false;
    bool willSinkIfCupIsOpen = false;  // stays once set
    Vec3 closestPositionToHole;
    float closestDistanceToHole = 0;
    std::shared_ptr<ShotRecorder> internalRecorder;

    // For the debug tools: what the next advance of a `Step` simulation does.
    bool debugSim = false, stepState = false, reverse = false;
    int stepCount = 0;
    float stepTime = 0;

    Event<BallSimulation&> onTick;  // after each step, and once before the first
    Event<BallSimulation&> onSlideEnd, onFoliageCollision, onLipping;
    Event<BallSimulation&, const BallSimulationCollide&> onCollision;
    Event<BallSimulation&> onComplete, onFinalized;

    // Runs steps as the configured speed says; `time` in seconds.
    bool advance(double time);
    // One step; with stopOnState it ends where the state changes. True when the state changed or a limit stopped the
    // ball.
    virtual bool advanceStep(bool stopOnState);
    // Called by the manager once it is settled.
    virtual void complete();
    // Called by the manager instead, when it is cancelled.
    virtual void dropped() {}
    void stopSim(BallSimStop reason);

    BallSimState state() const { return curState.state; }
    bool isSettled() const { return curState.isSettled; }
    bool isSunk() const { return curState.isSunk; }
    const Vec3& position() const { return curState.position; }
    const Vec3& velocity() const { return curState.velocity; }
    const Vec3& spin() const { return curState.spin; }
    const Vec3& rollSpeed() const { return curState.velroll; }
    BallSimResolution simRes() const { return simConfig.resolution; }
    SimSpeed speed() const { return simConfig.speed; }
    float getRadius() const { return simConfig.radius; }
    float distanceToHole() const { return glm::distance(curState.position, holePos); }
    float distanceToInnerLip() const { return distanceToHole() - Cup::innerLip; }
    float distanceToOuterLip() const { return distanceToHole() - Cup::outerLip; }
    const ShotSetupDataModel& shotModel() const { return *shotSetupData; }
    bool encounteredSimIssue() const;     // fell through the world, or took too long
    bool shouldStopBasedOnError() const;  // and the configuration says to end there

    // A new spin and a push for the next bounce or roll.
    void setSpinOnRoll(const Vec3& spinrpm);
    void addVelOnBounce(const Vec3& vel) { velOnCollide = vel; }
    void replaceSpin() { curState.spin = spinOnCollide; }

    CollisionResult& findCollisions(const Vec3& startpos, const Vec3& endpos);
    bool isInCup(const Vec3& endPos, float radius) const;
    bool collidedWithBottomOfCup(const CollisionResult& coll) const;
    bool isOnWater() const {
        return collResult.hitSomething && collResult.final.surface && collResult.final.surface->isWater;
    }
    bool isBallBelowGround() const;

protected:
    void initClosestParameters(const Vec3& from);
    void updateClosestPositionToHole(const Vec3& pos);
    void triggerTickAction() { onTick(*this); }
    void triggerCollisionAction(const BallSimulationCollide& collide) { onCollision(*this, collide); }

    PhysicsScene& scene;

private:
    // The step loop
    bool advanceDebugSteps(double time);
    void advanceInRealTime(double gameTime);
    float handleState(CollisionResult& coll, const Vec3& end, float holeDist, float lastTime);  // the time used
    Vec3 assistedVelocity(float holeDist);
    void settleAt(BallSimStop reason, const std::string& message);
    void verifyFinalSinkState(float holeDist);
    bool isInHole(float holeDist) const;
    bool passesAdditionalSinkCheck(const Vec3& position, Vec3& positionInsideCup) const;
    void logToServer(const std::string& message) const;

    // Contacts
    bool sweepBall(const Vec3& origin, const Vec3& direction, float length, LayerMask layers, ModifiableHitInfo& hit);
    void take(const ColliderHit& from, ModifiableHitInfo& hit);
    bool spherecastVirtual(const Vec3& startPos, const Vec3& dir, float len, ModifiableHitInfo& hit) const;
    bool raycastVirtual(const Vec3& startPos, const Vec3& dir, float len, ModifiableHitInfo& hit) const;
    bool raycastDown(float length, LayerMask layers, ModifiableHitInfo& hit);
    float groundReach() const;
    void checkIfBallWillSinkIfCupLidIsOpen(const Vec3& startpos, const Vec3& endpos, const Vec3& dir);
    bool isSafeToUseWeightedNormal(const Vec3& point) const;
    bool isNotNearAnyPin(const Vec3& point) const;
    bool isOnCupLid(const Vec3& point) const;
    LayerMask getRaycastLayers(bool includeFlag) const;
    const TerrainParameters* getTerrain(const CollisionResult& coll) const;

    // What each state does with a step. They return the time that they used.
    float advanceLaunching(CollisionResult& coll);
    float advanceFlying();
    float advanceBouncing(CollisionResult& coll);
    float advanceRolling(const Vec3& endPos, CollisionResult& coll);
    float advanceInTheCup(CollisionResult& coll);
    float stopForMissingTerrain(BallSimStop reason);
    Vec3 foliageDeflect(const Vec3& normalized_vel, float magnitude_vel);
    Vec3 getAdjustedCollisionNormal(const Vec3& normal, const Vec3& direction, int bounce, TerrainType terrain) const;
    float getAdjustedCoefRest(float coefRest) const;
    float getSpinnaDecay() const;
    void addVelocity();
    bool isAtRest();

    Vec3 normalizedGravityDir;
    float gravityMagnitude;
    float rollAssist = -1;  // distance to the hole where the assistance began
    bool hasStarted = false;
    double lastFrame = 0, timeAccum = 0;  // game time that no step has used yet
    double usedSeconds = 0;               // real time spent in `advance`
    Vec3 spinOnCollide, velOnCollide;
    std::optional<bool> endsInCup;  // of the step being handled: its end stays the same in every part of it
    Surroundings surroundings;
    ContactSurfaces surfaces;
    Random random;
    std::unique_ptr<SimulationDrawing> drawing;
};

}
