#pragma once
#include "engine/math/Vector.h"
#include "engine/object/Object.h"

namespace engine {
class Canvas;
}

namespace Game {

using namespace engine;

class Ball;

// Where on the course a ball would lie that a finger pulls over the interface.
class BallDragController {
public:
    explicit BallDragController(Ball& realBall);

    // `Ground`: as a ball lies on it there; `Level`: as high as the real one. It stays where it is when nothing is
    // there.
    enum class On { Ground, Level };
    void updateGrabBallPosition(const Canvas& canvas, const Vec2& canvasPoint, On on);

    Vec3 getRealBallPosition() const;
    Vec3 getGrabBallPosition() const { return grabBall; }

private:
    Ref<Ball> realBall;
    Vec3 grabBall;
};

}
