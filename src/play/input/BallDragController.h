#pragma once
#include "engine/math/Vector.h"
#include "engine/object/Object.h"

namespace engine {
class Canvas;
}

namespace Game {

using namespace engine;

class Ball;

// Finds the place on the course for a ball that a finger pulls over the interface.
class BallDragController {
public:
    explicit BallDragController(Ball& realBall);

    // `Ground`: the ball lies on the ground there. `Level`: it is as high as the real ball. It stays where it is if the
    // finger points at nothing.
    enum class On { Ground, Level };
    void updateGrabBallPosition(const Canvas& canvas, const Vec2& canvasPoint, On on);

    Vec3 getRealBallPosition() const;
    Vec3 getGrabBallPosition() const { return grabBall; }

private:
    Ref<Ball> realBall;
    Vec3 grabBall;
};

}
