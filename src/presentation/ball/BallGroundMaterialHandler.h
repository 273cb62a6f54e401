#pragma once
#include "engine/picture/Renderer.h"

namespace Game {

using namespace engine;

// As the shader of surfaces takes it ("groundLight"): what the colour of the ground adds to the light from below.
Vec3 thrownBack(const Color& ground);

// A ball that lies in the sand takes on a little of its colour from below, and so on grass. Stands below the ball.
class BallGroundMaterialHandler : public Component {
public:
    Ref<MeshRenderer> drawnBall;
    static void describe(Fields<BallGroundMaterialHandler>& f) {
        f("drawnBall", &BallGroundMaterialHandler::drawnBall);
    }

private:
    void update() override;
    Vec3 shown{0};
};

}
