#pragma once
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// A simpler one, that circles a point.
class BirdAnimation : public Component {
public:
    float speedMin = 40, speedMax = 70;  // the slower the larger
    Vec3 CenterOfPath;

    static Vec3 RotatePointAroundPivot(const Vec3& point, const Vec3& pivot, const Vec3& angles);
    void started() override;
    void update() override;
    static void describe(Fields<BirdAnimation>& f);

private:
    float speed = 1;
    bool isClockwise = false;
};

}
