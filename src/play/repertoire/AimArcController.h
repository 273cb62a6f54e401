#pragma once
#include "core/events/EventHub.h"
#include "engine/picture/LineRenderer.h"
#include "physics/shots/ShotSetupDataModel.h"
#include "physics/simulation/ShotRecorder.h"
#include "play/input/SwingEvents.h"

namespace Game {

class Golfer;
class SpinArcFinder;

// Searches for the launch that brings a draw or fade to the aimed point, and draws its way through the air. The
// line turns brass where something stands in the way. Search and simulation take some frames; a new target cancels
// those still running.
class AimArcController : public Component {
public:
    static constexpr Color NormalArcColor = Palette::litMown, CollisionArcColor = Palette::brass;
    static constexpr int numLineSegments = 100;

    void setup(Golfer& newGolfer);  // call this first
    void show(const Vec3& newTargetPos, bool recalculateShotArc);
    void updateTargetPos(const Vec3& newTargetPos, bool recalculateShotArc);
    void updateArc(float newLoftMod, float newDrawFade, const Vec3& position);
    void updateParams(const ShotSetupDataModel& shotSetup);
    void hide();
    void reset();
    void findSpinArc();  // does nothing for a putt

    bool arcHasCollision() const { return isObstructed; }
    const std::vector<Vec3>& linePositions() const { return line; }  // beginning at the ball

    void created() override;
    void update() override;
    void destroyed() override;

private:
    enum class Work { Simulation, All };
    void cancelSims(Work work);
    void handleSpinArcFound();
    void handleArcSimComplete();
    void render();
    bool findCollisions() const;

    Ref<Golfer> golfer;
    Ref<LineRenderer> shotArc;
    Vec3 startingPos{0}, targetPos{0}, holePos{0};
    float ballRadius = 0, loftMod = 0, drawFade = 0;
    std::shared_ptr<ShotSetupDataModel> shotSetupDataCopy = std::make_shared<ShotSetupDataModel>();
    std::shared_ptr<SpinArcFinder> spinArcFinder;
    std::shared_ptr<BallSimulation> arcSim;
    std::shared_ptr<ShotRecorder> recorder;
    std::shared_ptr<Published<AimArcUpdatedEvent>> updated;  // shared by all arcs
    std::vector<Vec3> line;
    std::size_t drawnPoints = 0;
    bool isDrawing = false, isObstructed = false;
};

}
