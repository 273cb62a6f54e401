#pragma once
#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Where the ball is meant to come down: two rings on the ground, as wide as the shot may stray with this
// club and ball. Feet.
class TargetAimer : public Component {
public:
    static TargetAimer* current();  // the one on the course; none before the first hole

    Event<> onTargetPositionUpdated;  // after each setPosition

    // Both are also published on the event bus, even if nothing changes: recordings need that.
    void setPosition(const Vec3& position);
    void setRadius(float radius);
    Vec3 Position() const { return node().position(); }
    float radius() const { return ringRadius; }

private:
    void lateUpdate() override;
    void disabled() override;
    float ringRadius = 0;
};

// Marks how far the present club reaches, while the player aims beyond it.
class TargetRedLine : public Component {
public:
    static TargetRedLine* current();
    // Lies across the line from the ball, `radius` feet to each side.
    void setPosition(const Vec3& tgtPosition, const Vec3& ballPosition, float radius);

private:
    void lateUpdate() override;
    void disabled() override;
    Vec3 ball{0};
    float halfLength = 0;
};

}
