#pragma once
#include "engine/world/World.h"
#include "physics/shots/ShotSetupDataModel.h"
#include "physics/simulation/ShotRecorder.h"

namespace Game {

// Shows the way that the aimed shot would take without wind: up to the first bounce, and as much of the rest as the
// club's stats allow. The line turns brass where a trunk or leaves stand in the way.
class ShotPreviewLineController : public Component {
public:
    static ShotPreviewLineController* current();  // the one on the course; none before the first hole

    // Simulates the shot before it returns (0.1 ms), unless a recorded one is given.
    void renderShotPreviewLine(const Vec3& startingPos, const Vec3& holePos, const ShotSetupDataModel& shotSetupData,
                               std::shared_ptr<ShotRecorder> recorder = nullptr);
    void setAmountToRenderAfterFirstBounce(float share) { renderPercentageAfterFirstBounce = share; }  // 0 to 1
    void reset();

    bool isVisible() const { return visible; }
    bool arcHasCollision() const { return isObstructed; }
    const std::vector<Vec3>& linePositions() const { return line; }

private:
    void lateUpdate() override;
    void disabled() override { reset(); }

    float renderPercentageAfterFirstBounce = 1;
    bool visible = false, isObstructed = false, isNew = false;
    std::vector<Vec3> line;
};

}
