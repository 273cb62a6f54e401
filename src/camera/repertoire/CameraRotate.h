#pragma once
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// Circles around a place, for blueprints:
//     Camera view  position=0,20,-60
//       + CameraRotate  Target=flag DegreesPerSecond=5
class CameraRotate final : public Component {
public:
    Ref<Node> Target;
    float DegreesPerSecond = 0;
    bool ShouldSetLookAt = true;  // at the start; from then on the view turns with the way

    void started() override;
    void update() override;
    static void describe(auto& f) {
        f("Target", &CameraRotate::Target);
        f.optional("DegreesPerSecond", &CameraRotate::DegreesPerSecond);
        f.optional("ShouldSetLookAt", &CameraRotate::ShouldSetLookAt);
    }

private:
    Vec3 middle;
};

}
