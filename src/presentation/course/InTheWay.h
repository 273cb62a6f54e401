#pragma once
#include <optional>

#include "engine/picture/DrawList.h"
#include "engine/world/Component.h"

namespace Game {

using engine::Vec3;

// What is left of a thing that stands on `foot` in the way from the eye to a ball; 1 when the way is free.
float leftBefore(const Vec3& ball, const Vec3& eye, const Vec3& foot, float height, float radius);

// Draws a thing whose shader says by alpha how much is left of it. All that is behind it shines through, balls and
// their trails too, but nothing of the thing itself.
void drawFaint(engine::DrawItem item, engine::DrawList& list);

// The ball that the camera films; each hole's picture says so before it is drawn.
struct WatchedBall {
    std::optional<Vec3> place;
};

// On a node with a DetailGroup, whose renderers are drawn thinly while it stands before the watched ball.
class SeenThrough final : public engine::Component {
public:
    float radius = 5, height = 9;  // feet, before the node's scale

    static void describe(engine::Fields<SeenThrough>& f) {
        f("radius", &SeenThrough::radius), f("height", &SeenThrough::height);
    }

private:
    void created() override;
};

}
