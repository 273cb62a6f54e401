#pragma once
#include <functional>
#include <memory>

#include "engine/physics/ColliderComponents.h"
#include "engine/picture/Renderer.h"
#include "physics/ball/BallParts.h"
#include "physics/ground/Tolerance.h"
#include "physics/shots/GolfGameSettings.h"
#include "physics/simulation/BallSimulation.h"
#include "physics/simulation/ShotRecorder.h"

namespace Game {

class Ball;
class BallLoomPhysics;

// The events of all balls of a game. A listener that follows one ball compares the argument. A part of the world.
struct BallEvents {
    Event<const BallSimConfig&, const ShotSetupDataModel&, const Vec3&> onShotLocked;
    Event<Ball&> onSimLaunched, onBallLaunch;
    Event<Ball&, const BounceData&> onBallBounce;            // harder than Ball::MIN_BOUNCE_COLLIDE_MAGNITUDE
    Event<Ball&, const BounceData&, float> onBallCollision;  // every recorded one, after onBallBounce
    Event<Ball&> onBallHitWater;
    Event<TerrainType> onTerrainChanged;
    Event<Ball&, bool> onBallTogglePaused;
    Event<Ball&> onBallStopped;
    Event<Ball&> onBallUpdated;  // every frame
};

enum class SimType {
    None,
    SimRecord,    // the simulation runs ahead, the ball follows its record
    SimRealTime,  // both go with the game's time
};

// The visible ball: locks in a shot, has it simulated, plays the record back and tells what happens on the way. Also
// finds the place where a ball rests on the ground.
class Ball : public Component {
public:
    enum class BallStates { BALLSTATE_IDLE, BALLSTATE_FLYING, BALLSTATE_ROLLING, BALLSTATE_STOPPED, BALLSTATE_SUNK };
    static constexpr float EPSILON = Game::EPSILON;
    static constexpr float MIN_BOUNCE_COLLIDE_MAGNITUDE = 5;
    static BallEvents& events() { return World::current().part<BallEvents>(); }

    BallStates ballState = BallStates::BALLSTATE_IDLE;
    SimType simType = SimType::None;
    std::shared_ptr<ShotSetupDataModel> shotSetupData;  // of the locked shot, or none
    BallSimConfig ballSimConfig;
    std::shared_ptr<BallSimulation> ballSimulation;  // the last one
    std::shared_ptr<ShotRecorder> shotRecorder;
    std::shared_ptr<ShotResultsDataModel> shotResultsData = std::make_shared<ShotResultsDataModel>();
    Vec3 holePosition, velocity;
    Vec3 initPos;  // where it rests: the next shot starts here
    std::string ballId;
    std::function<bool()> ballFlightPredicate;  // the playback waits while it says no
    bool AssistNext = false;                    // for the next shot only
    bool debugSim = false, isPhysicsTunerActive = false;
    bool flightPaused = false;
    bool checkForOverlappingTerrain = false;  // placement looks for a roof first
    float replayStart = 0;                    // game time; 0 starts the playback with the next step
    float replayElapsed = 0, lastReplayTime = 0;
    Ref<BallLoomPhysics> ballLoomPhysics;  // in mini golf

    TerrainType currentTerrainUnderBall() const { return terrainUnderBall; }
    void setCurrentTerrainUnderBall(TerrainType terrain);

    void initialize();
    void reset();

    // --- a shot, in this order
    void lockInShot(std::shared_ptr<ShotSetupDataModel> setup, SimType type);
    BallSimConfig setupBallSimConfig(const ShotSetupDataModel& setup, SimType type) const;
    void launchBallSim();
    void applyBallSim(std::shared_ptr<BallSimulation> sim);  // one that has been run elsewhere
    void setBallSim(std::shared_ptr<BallSimulation> sim) { ballSimulation = std::move(sim); }
    void launch();
    // A recorded shot: nothing is simulated. One that came without its end rests at its last snapshot; one without any
    // is refused, and the ball stays as it is.
    bool launchFromReplayData(std::shared_ptr<ShotSetupDataModel> setup,
                              std::shared_ptr<ShotReplayDataModel> replayData);
    void forceBallToEndOfReplayData();
    void setPlaybackSpeed(float speed) { playbackSpeed = speed; }  // 1000 skips to the end
    float getPlaybackSpeed() const { return playbackSpeed; }
    void clearPreviousShot() { shotSetupData = nullptr; }
    bool wasBallLaunched() const { return shotSetupData != nullptr; }
    void clearFlightPauseState() { setFlightPaused(false); }

    void ballStopped(bool inTheCup, std::optional<TerrainType> forceTerrainType = {});
    void stopTheBall(bool inTheCup) { ballStopped(inTheCup); }
    void sinkTheBall() { ballStopped(true); }
    void simHandleComplete(BallSimulation&) { ballStopped(false); }
    // `time`: seconds since the launch.
    void handleCollide(const Vec3& ballPosition, const std::optional<std::string>& material, float collideMagnitude,
                       float time);
    void handleCollideStay(const Vec3& ballPosition, float collideMagnitude);
    void simHandleCollision(BallSimulation& sim, const BallSimulationCollide& collide);
    void updateValuesWithShotRecorder(bool inTheCup);
    void updateFromRecorder();

    // --- places
    void placeBallAtPosition(const Vec3& position);
    Vec3 getValidBallPosition(const Vec3& position) const;  // 500 ft above the point where no ground is
    float getYOffsetToPlaceBall(TerrainType terrainType) const;
    void placeBallInHole();
    Vec3 position() const { return node().position(); }
    float getRadius() const;
    float diameter() const { return getRadius() * 2; }
    float distanceToHole() const;  // over the ground
    float distanceToInnerLip() const { return distanceToHole() - Cup::innerLip; }
    float distanceToOuterLip() const { return distanceToHole() - Cup::outerLip; }
    bool isBallInMotion() const {
        return ballState == BallStates::BALLSTATE_FLYING || ballState == BallStates::BALLSTATE_ROLLING;
    }
    bool isNear(const Vec3& otherPosition) const { return glm::distance(position(), otherPosition) <= EPSILON; }
    std::optional<float> getDistanceFromGround(float timeErrorAllowed, float maxDistance);
    Vec3 getReplayVectorForAnimation() const;
    std::string ToString() const { return "Ball: ballId=" + ballId; }

    // --- look
    // Makes a ball from the content's blueprints. When that fails, it is reported and there is none. The dummy is the
    // computer golfer's ball, which is never seen.
    static Ball* createDefaultBall() { return create("GolfAssets/Balls/GolfBall"); }
    static Ball* createDummyBall() { return create("GolfAssets/Balls/GolfBallDummy"); }
    static Ball* createBall(const std::string& ballId, bool preloadBall);
    void updateMeshRenderer(const std::string& newBallId, bool preloadBall);  // gives it the look of a design
    void enableShadow(bool isEnabled);
    void setBallOnTee() { enableShadow(false); }
    void setTrailBasedOnCarryTime();
    void setTrailProperties(TrailHandleMethod trailHandleMethod, TrailType type);
    void setBallLoomPhysics(BallLoomPhysics& ballLoomPhysics);

    static void describe(Fields<Ball>& f);

private:
    void fixedUpdate() override;
    void update() override;
    void destroyed() override { endDetailPreload(); }

    static Ball* create(const std::string& blueprint);
    Routine preloadDetail();
    void endDetailPreload();
    void setFlightPaused(bool isPaused);
    bool isWaitingForSimulation();
    void showBetweenSteps();
    void handleCollisionsUntil(float time);
    void noteWhatWasHit(const std::string& material);
    std::optional<Vec3> findGround(const Vec3& from, float length);

    TerrainType terrainUnderBall = TerrainType::Tee;
    float playbackSpeed = 1;
    int handledCollisions = 0;  // of the recording being played
    bool isPlayingBack = false;
    std::optional<float> sinceStep;  // game time since the last fixed step, but for a part of one that stays the same

    Ref<SphereCollider> sphereCollider;
    Ref<MeshRenderer> meshRenderer;
    Ref<MeshRenderer> appliedMeshRenderer;  // the design whose material it shows
    Ref<BallDetailApi> levelOfDetail;
    RoutineId detailPreload = 0;
    bool preloadInProgress = false;
    Ref<BallTrailApi> ballTrail;
    Ref<BallGroundRaytracerApi> groundRaytracer;
    Ref<BallGroundMarkApi> groundDecalHandler, groundTrailHandler;
    Ref<Node> projectedShadow;
};

}
