#pragma once
#include "presentation/ball/BallGroundRaytracer.h"
#include "presentation/course/GroundMarks.h"

namespace Game {

// The ball's shade on the ground. It gets dark below it once the ball lies or rolls there. Stands below the ball, on the
// node that it switches off when there is none to be seen.
class BallContactShadowHandler : public Component {
public:
    Ref<MeshRenderer> drawnBall;  // lies on the ground with its shade
    Ref<BallGroundRaytracer> ballGroundRaytracer;

    // The middle of a ball as it is drawn: up to some inches above or below where the physics have it.
    static Vec3 seenPlace(const Ball& ball);

    void created() override { traces.emplace(world()); }
    void lateUpdate() override;
    void disabled() override;
    static void describe(auto& f) {
        f("drawnBall", &BallContactShadowHandler::drawnBall);
        f("ballGroundRaytracer", &BallContactShadowHandler::ballGroundRaytracer);
    }

private:
    Vec3 placeOfDrawnBall(const Ball& ball) const;
    std::optional<BallTraces> traces;
    float intensity = 0;
};

}
