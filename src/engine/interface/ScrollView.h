#pragma once
#include "engine/async/Promise.h"
#include "engine/interface/Element.h"
#include "engine/interface/PointerEvent.h"
#include "engine/object/Event.h"
#include "engine/tween/Tween.h"

namespace engine {

// Moves its content behind a window: follows the finger, rolls on, and springs back at the ends.
// Every step can be overridden; each does its part of the work only.
class ScrollView : public Component, public PressHandler, public DragHandler, public WheelHandler {
public:
    enum class Movement { elastic, clamped, free };

    bool horizontal = false, vertical = true;
    Movement movement = Movement::elastic;
    bool inertia = true;
    float slowdown = 0.135f;  // share of the speed that is left after a second
    float elasticity = 0.1f;  // seconds that the way back from beyond an end takes, about
    Ref<Element> viewport;    // the element itself when none is named
    Ref<Element> content;     // the first child of the viewport when none is named

    Event<Vec2> onValueChanged;  // the normalised position, after each move

    Element& window() const { return viewport ? *viewport : *Element::of(node()); }
    // 0..1 on each axis; 1 is the top, and the right.
    Vec2 normalizedPosition() const;
    void setNormalizedPosition(Vec2 position);
    Vec2 velocity() const { return speed; }  // units a second
    void stopMovement();                     // also one of `scrollTo`
    bool isDragged() const { return dragging; }
    // The drag moves the content: one step of it was longer than a finger's slip. Of two views, one inside the other,
    // that decides who keeps the drag.
    bool isDragHandled() const { return dragHandled; }

    // The content's anchored position, within its ends. Resolves when it is there, or when something else moves it.
    Promise<> scrollTo(Vec2 position, Seconds duration, Ease ease = Ease::outCubic);
    void redirect(Vec2 position) { glideTo = within(position); }  // where a running `scrollTo` ends
    // The nearest place at which all of it can be seen.
    Promise<> bringIntoView(const Element& item, Seconds duration);
    // The content has grown before what the window shows: it jumps, and drags, glides and rolling go on from there.
    void shiftContent(Vec2 by);
    Vec2 within(Vec2 position) const;  // the nearest position that shows no emptiness

    bool caught(PointerEvent& event) override;
    void pointerDown(PointerEvent& event) override;
    void pointerUp(PointerEvent&) override {}
    void dragBegan(PointerEvent& event) override;
    void dragged(PointerEvent& event) override;
    void dragEnded(PointerEvent& event) override;
    void wheelTurned(PointerEvent& event) override;

    void created() override;
    void lateUpdate() override { moveOn(); }
    void disabled() override { dragging = dragHandled = false; }  // the finger is not heard of again
    static void describe(Fields<ScrollView>& f);

protected:
    virtual void moveOn();                           // rolling and springing, once a frame
    virtual void setContentPosition(Vec2 position);  // every move comes through here
    bool dragHandled = false;

private:
    Vec2 beyond(Vec2 shift = Vec2(0)) const;  // how far the content would have to go back
    void report();

    Vec2 speed{0}, pressedAt{0}, startPosition{0}, lastPosition{0}, lastReported{1e30f}, glideFrom{0}, glideTo{0};
    bool dragging = false;
    int finger = 0;  // that it follows
    Tween gliding;
    std::optional<Promise<>> glide;
};

}
