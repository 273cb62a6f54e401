#pragma once
#include "engine/input/Input.h"
#include "engine/interface/Element.h"
#include "engine/interface/PointerEvent.h"

namespace engine {

// Brings touches to the elements below them (`world.part<PointerInput>()`). Of what lies there, the topmost element
// counts that shows something touchable or handles touches itself; the event goes to the nearest handler on it or above
// it. A fingertip is wider than many buttons, so a finger beside a button still taps it, and of several buttons the
// nearest. What the finger hits exactly comes first, and a window or the border of a list shields what lies below. A
// mouse hits only what it points at.
class PointerInput {
public:
    explicit PointerInput(World& world);

    // Pixels that a finger may slip before its tap becomes a drag.
    int dragThreshold() const;
    void setDragThreshold(int pixels) { threshold = pixels; }

    static constexpr float fingertip =
        157;  // units: 9 mm on a phone; nothing that can be tapped is smaller to a finger

    // The topmost touchable one, or none; for a finger also what it means.
    Node* nodeAt(Vec2 pixels, int pointer = InputEvent::mouse);
    std::vector<Node*> nodesAt(Vec2 pixels);  // all of them, the topmost first
    bool isOverInterface(int pointer) const;  // of a pointer that is down: whether an element took it

    // Where written text goes. Going away says so to the one that had it.
    Component* focus() const { return focused.get(); }
    void setFocus(Component* component);
    Event<Component*> focusChanged;

private:
    struct Neighbour {
        Node* node;
        float distance;       // units
        Vec2 nearest;         // pixels: its place next to the finger
        std::size_t inFront;  // so many of the exact ones lie before it
    };
    struct Hits {
        std::vector<Node*> exact;           // the topmost first
        std::vector<Neighbour> neighbours;  // that can be tapped, with the finger beside them
    };
    enum class With { Neighbours, Nothing };
    Hits hitsAt(Vec2 pixels, With with);
    bool isMeant(const Neighbour& neighbour, const Hits& hits, Vec2 pixels);
    struct Touch {
        PointerEvent event;
        Ref<Node> clickable;
        bool isTap = true, isDown = false;
        std::vector<Ref<Node>> hovered;  // with handlers, the innermost first
    };
    void handle(const InputEvent& input);
    void turnWheel(PointerEvent& event);  // a handler that uses it sets `wheel` to 0; else those around it get it
    void down(Touch& touch);
    void move(Touch& touch);
    void up(Touch& touch, bool isCancelled);
    void hover(Touch& touch, Node* over);
    Touch& touchOf(const InputEvent& input);

    World& world;
    Object owner;
    std::vector<std::unique_ptr<Touch>> touches;
    Ref<Component> focused;
    int threshold = 0;
};

}
