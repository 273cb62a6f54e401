#pragma once
#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Where the ball is meant to come down: two rings on the ground, as wide as club and ball let it stray. Feet.
class TargetAimer : public Component {
public:
    static TargetAimer* current();  // that of the course; none before the first hole

    Event<> onTargetPositionUpdated;  // after each setPosition

    // Both are told on the event bus too, whether or not anything changes: recordings live on that.
    void setPosition(const Vec3& position);
    void setRadius(float radius);
    Vec3 Position() const { return node().position(); }
    float radius() const { return ringRadius; }

private:
    void lateUpdate() override;
    void disabled() override;
    float ringRadius = 0;
};

// Marks how far the present club reaches, while the player aims beyond that.
class TargetRedLine : public Component {
public:
    static TargetRedLine* current();
    // Across the way from the ball, `radius` feet to each side.
    void setPosition(const Vec3& tgtPosition, const Vec3& ballPosition, float radius);

private:
    void lateUpdate() override;
    void disabled() override;
    Vec3 ball{0};
    float halfLength = 0;
};

}
