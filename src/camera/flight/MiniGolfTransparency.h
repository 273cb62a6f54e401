#pragma once
#include "engine/picture/Renderer.h"
#include "physics/ball/Ball.h"

namespace Game {

// How all cameras of mini golf see the ball, in feet from it.
struct MiniGolfView {
    static constexpr float back = 4, above = 1.5f, lookAbove = 0.5f;
    static constexpr float leastAboveGround = 0.5f;
};

// A piece of a mini-golf course that turns see-through while it hides the ball. Its collider is on the layer for that.
class MiniGolfTransparentObject final : public Component {
public:
    // Asked for in each frame in which it is in the way; comes back soon after the last one.
    void hide() { sinceAsked = 0; }
    void update() override;

private:
    void showWith(float opacity);
    float opacity = 1, sinceAsked = 1;  // seconds
};

// Finds what stands between its node and the ball.
class MiniGolfCameraTransparencyChecker final : public Component {
public:
    Ref<Ball> ball;
    void lateUpdate() override;
};

}
