#pragma once
#include "engine/math/Vector.h"
#include "engine/object/Object.h"

// Touches as components of the interface get them. A component takes part by deriving from the handlers that it wants;
// it may hand an event on to others by calling them.
namespace engine {

class Node;

struct PointerEvent {
    int pointer = 0;  // see InputEvent
    int button = 0;   // 0 is the primary one
    // In pixels from the top left.
    Vec2 position{0}, pressPosition{0}, delta{0};
    Vec2 point{0}, pressPoint{0}, move{0};  // the same in the canvas' units, up
    Vec2 wheel{0};
    bool isDragging = false;  // moved too far to be a tap, and something follows it
    Ref<Node> pressed;        // took the down, and gets the up
    Ref<Node> dragged;        // follows the drag
    Ref<Node> over;           // the topmost one below it now
    double downTime = 0;      // real time of the world
};

class PressHandler {
public:
    virtual void pointerDown(PointerEvent& event) = 0;
    virtual void pointerUp(PointerEvent& event) = 0;  // wherever the finger is by then; also when a drag takes over
protected:
    ~PressHandler() = default;
};
class ClickHandler {  // went down and up on it, without a drag
public:
    virtual void pointerClicked(PointerEvent& event) = 0;

protected:
    ~ClickHandler() = default;
};
class HoverHandler {  // came over it or something inside, left it all
public:
    virtual void pointerEntered(PointerEvent& event) = 0;
    virtual void pointerLeft(PointerEvent& event) = 0;

protected:
    ~HoverHandler() = default;
};
class DragHandler {
public:
    // A finger came down on it or on something inside. True when that stopped it in its own movement: such a touch is
    // no tap of what happens to lie there.
    virtual bool caught(PointerEvent&) { return false; }
    virtual void dragBegan(PointerEvent& event) = 0;
    virtual void dragged(PointerEvent& event) = 0;
    virtual void dragEnded(PointerEvent& event) = 0;

protected:
    ~DragHandler() = default;
};
class WheelHandler {
public:
    virtual void wheelTurned(PointerEvent& event) = 0;

protected:
    ~WheelHandler() = default;
};

}
