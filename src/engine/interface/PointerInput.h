#pragma once
#include "engine/input/Input.h"
#include "engine/interface/Element.h"
#include "engine/interface/PointerEvent.h"

namespace engine {

// Brings touches to the elements below them (`world.part<PointerInput>()`). Of what lies there, the topmost element
// counts that shows something touchable or handles touches itself; the event goes to the nearest handler on it or above
// it. A fingertip is wider than some buttons: right beside one it still counts, when nothing else there can be tapped.
class PointerInput {
public:
    explicit PointerInput(World& world);

    // Pixels that a finger may slip before its tap becomes a drag.
    int dragThreshold() const;
    void setDragThreshold(int pixels) { threshold = pixels; }

    Node* nodeAt(Vec2 pixels);                 // the topmost touchable one, or none
    std::vector<Node*> nodesAt(Vec2 pixels);   // all of them, the topmost first
    bool isOverInterface(int pointer) const;   // of a pointer that is down: whether an element took it

    // Where written text goes. Going away says so to the one that had it.
    Component* focus() const { return focused.get(); }
    void setFocus(Component* component);
    Event<Component*> focusChanged;

private:
    struct Hits {
        std::vector<Node*> exact;
        Node* beside = nullptr;  // the nearest small button, if it lies before all else
    };
    Hits hitsAt(Vec2 pixels);
    struct Touch {
        PointerEvent event;
        Ref<Node> clickable;
        bool isTap = true, isDown = false;
        std::vector<Ref<Node>> hovered;  // with handlers, the innermost first
    };
    void handle(const InputEvent& input);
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
