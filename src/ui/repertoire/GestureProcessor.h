#pragma once
#include "ui/scrolling/DragRelay.h"

namespace Game {

enum class Gesture { SWIPE_UP, SWIPE_RIGHT, SWIPE_DOWN, SWIPE_LEFT };

// Reports quick drags, at most one in each drag. A drag that comes while input is locked is lost.
class GestureProcessor : public DragRelay {
public:
    Event<Gesture> onGesture;
    float gestureVelocityThreshold = 1000;  // units a second, smoothed

    void dragBegan(PointerEvent& event) override;
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    void update() override;
    static void describe(Fields<GestureProcessor>& f);

    // None for a velocity between the directions, and none when it points exactly to the right.
    static std::optional<Gesture> gestureOf(Vec2 velocity);

private:
    Vec2 previousPosition{0}, currentPosition{0}, velocity{0};
    bool dragging = false;
};

}
