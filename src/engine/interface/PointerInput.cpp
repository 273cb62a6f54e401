/*
 * Turns raw pointer input into calls on the handlers of interface nodes. Each pointer has a Touch
 * that lives from its first event until it is lifted, or on and on for the mouse; handle() updates
 * its position and passes it to down, move, up or turnWheel. Going down fixes who gets the press,
 * the click and the drag, and later events go to these nodes wherever the pointer is by then.
 * nodeAt() finds the node under a point and lets a finger miss small targets by a little.
 */
#include "engine/interface/PointerInput.h"

#include "engine/device/Device.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Canvases.h"
#include "engine/interface/Group.h"
#include "engine/world/World.h"

namespace engine {

namespace {

constexpr float thresholdInches = 0.06f;  // a fingertip rolls by a millimetre and a half

template <class Handler>
Node* nearest(Node* from) {
    for (Node* node = from; node; node = node->parent())
        if (node->get<Handler>()) return node;
    return nullptr;
}

// All handlers of a node that are active; one of them may destroy the others.
template <class Handler, class Call>
void tell(const Ref<Node>& node, Call call) {
    // An empty reference is allowed, so callers pass event.pressed or event.dragged unchecked.
    if (!node) return;
    std::vector<Ref<Component>> parts;
    for (auto& part : node->components())
        if (part->isActive() && dynamic_cast<Handler*>(part.get())) parts.emplace_back(part.get());
    for (auto& part : parts)
        if (part) call(*dynamic_cast<Handler*>(part.get()));
}

// Hover and wheel handlers do not count: a node with only those lets touches through unless a
// graphic catches them.
bool handlesTouches(const Node& node) {
    return std::ranges::any_of(node.components(), [](auto& part) {
        return part->isActive() && (dynamic_cast<PressHandler*>(part.get()) ||
                                    dynamic_cast<ClickHandler*>(part.get()) || dynamic_cast<DragHandler*>(part.get()));
    });
}

bool contains(const Element& element, Vec2 point) {
    return element.rect().contains(Vec2(element.node().toLocal(Vec3(point, 0))));
}

// Anything that answers to a tap, also a slider.
bool isTapped(const Node& node) {
    // Where there is a Pressable it decides alone: while it cannot be pressed, a ClickHandler
    // beside it does not make the node tappable.
    if (auto* pressable = node.get<Pressable>()) return pressable->canBePressed();
    return node.get<ClickHandler>();
}
Node* tappedAbove(Node* from) {
    while (from && !isTapped(*from)) from = from->parent();
    return from;
}

bool hasHandlersBelow(const Node& node) {
    return node.findBelow<PressHandler>() || node.findBelow<ClickHandler>() || node.findBelow<DragHandler>();
}

// Texts, pictures and panels that only stand beside a button. What can be touched itself is none, nor what lies on a
// window with something that can.
bool isDecoration(const Node& hit, const Node& button) {
    // Climbs from the hit node to the first ancestor that also holds the button. Reaching a root
    // before that means the two share no tree, and the hit then counts as covering the button.
    for (const Node* node = &hit; !button.isInside(*node); node = node->parent()) {
        if (!node->parent() || handlesTouches(*node)) return false;
        if (node->get<Graphic>() && hasHandlersBelow(*node)) return false;
    }
    return true;
}

}

PointerInput::PointerInput(World& world) : world(world) {
    world.part<Input>().happened.subscribe(&owner, [this](const InputEvent& event) { handle(event); });
}

int PointerInput::dragThreshold() const {
    // A threshold of 0 means one derived from the screen: 160 dots per inch give 9 pixels, and
    // very coarse screens still get 5.
    return threshold ? threshold : std::max(5, int(world.settings().device->screen().dotsPerInch * thresholdInches));
}

// Collects what lies under a point, topmost first: canvases and children are walked from last to
// first, and children come before their parent. Neighbours are tappable elements that the point
// misses by less than a fingertip's tolerance.
PointerInput::Hits PointerInput::hitsAt(Vec2 pixels, With with) {
    Hits hits;
    auto noteNeighbour = [&](const Canvas& canvas, Element& element, Vec2 point) {
        const Rect box = element.worldRect();
        // Widens only what is smaller than a fingertip: with a fingertip of 100 units, a box 40
        // wide gains 30 on either side, one 120 wide nothing.
        const Vec2 missing = glm::max(Vec2(fingertip) - box.size(), Vec2(0)) * 0.5f;
        if (!Rect{box.min - missing, box.max + missing}.contains(point) || !isTapped(element.node())) return;
        // One unit inside the border, so that a second search at this spot can hit the element.
        // The centre limits both bounds, which keeps them in order for boxes thinner than two
        // units.
        const Vec2 nearest =
            glm::clamp(point, glm::min(box.min + 1.0f, box.center()), glm::max(box.max - 1.0f, box.center()));
        // The number of exact hits so far tells isMeant() which of them lie in front of this
        // neighbour.
        hits.neighbours.push_back(
            {&element.node(), glm::distance(point, nearest), canvas.toPixels(nearest), hits.exact.size()});
    };
    auto search = [&](auto& self, const Canvas& canvas, Element& element, Vec2 point, bool blocks) -> void {
        // A group that does not block switches off everything below it; a deeper one switches it
        // on again only when it ignores its parent groups.
        if (element.opacity && element.opacity->isActive())
            blocks = element.opacity->blocksRaycasts && (blocks || element.opacity->ignoresParentGroups);
        if (element.mask && element.mask->isActive() && !element.worldRect().contains(point)) {
            // Its own frame may still be touched, what is inside not.
        } else {
            std::vector<Element*> children;
            element.eachChild([&](Element& child) { children.push_back(&child); });
            for (std::size_t i = children.size(); i-- > 0;) self(self, canvas, *children[i], point, blocks);
        }
        // Checked after the children, since one of them may have a group that ignores this one.
        if (!blocks) return;
        if (!contains(element, point)) {
            if (with == With::Neighbours) noteNeighbour(canvas, element, point);
            return;
        }
        bool shows = std::ranges::any_of(
            element.graphics, [](Graphic* graphic) { return graphic->isActive() && graphic->catchesTouches; });
        if (shows || handlesTouches(element.node())) hits.exact.push_back(&element.node());
    };
    const auto canvases = world.part<Canvases>().inOrder();
    for (std::size_t i = canvases.size(); i-- > 0;) {
        // Rectangles are read right after this, so the layout has to be up to date.
        canvases[i]->layOutNow();
        search(search, *canvases[i], canvases[i]->element(), canvases[i]->fromPixels(pixels), true);
    }
    return hits;
}

std::vector<Node*> PointerInput::nodesAt(Vec2 pixels) { return hitsAt(pixels, With::Nothing).exact; }

bool PointerInput::isMeant(const Neighbour& neighbour, const Hits& hits, Vec2 pixels) {
    Node& node = *neighbour.node;
    // Anything in front of the neighbour, other than decoration, keeps the touch for itself.
    for (std::size_t i = 0; i < neighbour.inFront; ++i)
        if (!isDecoration(*hits.exact[i], node)) return false;
    if (Node* hit = hits.exact.empty() ? nullptr : tappedAbove(hits.exact.front())) {
        if (!node.isInside(*hit)) return false;
        // On a card that can be tapped itself: up to halfway to the card's middle.
        const auto far = [&](Node& from) {
            const Element& element = Element::on(from);
            return glm::distance(pixels, element.canvas()->toPixels(element.worldRect().center()));
        };
        // With the card's middle at x = 0 and the button's at 100, a touch at 60 goes to the
        // button (40 against 60), one at 40 to the card.
        if (far(node) > far(*hit)) return false;
    }
    const Hits there = hitsAt(neighbour.nearest, With::Nothing);
    return !there.exact.empty() && there.exact.front()->isInside(node);  // else something covers it
}

Node* PointerInput::nodeAt(Vec2 pixels, int pointer) {
    Hits hits = hitsAt(pixels, pointer == InputEvent::mouse ? With::Nothing : With::Neighbours);
    // Stable, so that of two equally distant neighbours the one in front is tried first.
    std::ranges::stable_sort(hits.neighbours, {}, &Neighbour::distance);
    // A neighbour that is meant wins even over an exact hit, such as the card around a small
    // button.
    for (const Neighbour& neighbour : hits.neighbours)
        if (isMeant(neighbour, hits, pixels)) return neighbour.node;
    return hits.exact.empty() ? nullptr : hits.exact.front();
}

bool PointerInput::isOverInterface(int pointer) const {
    // Counts only while the pointer is down; a hovering mouse gives false. The pressed node still
    // counts after the finger has slid off it.
    for (auto& touch : touches)
        if (touch->event.pointer == pointer && touch->isDown)
            return bool(touch->event.over) || bool(touch->event.pressed);
    return false;
}

PointerInput::Touch& PointerInput::touchOf(const InputEvent& input) {
    for (auto& touch : touches)
        if (touch->event.pointer == input.pointer) return *touch;
    // Touches are held by pointer, so references to them stay valid while the list grows.
    touches.push_back(std::make_unique<Touch>());
    touches.back()->event.pointer = input.pointer;
    // Starting at the input's own position makes the first delta zero.
    touches.back()->event.position = input.position;
    return *touches.back();
}

void PointerInput::handle(const InputEvent& input) {
    // Depends on the enum listing all pointer kinds before KeyDown.
    if (input.kind >= InputKind::KeyDown) return;  // the keyboard's
    Touch& touch = touchOf(input);
    PointerEvent& event = touch.event;
    event.delta = input.position - event.position;
    event.position = input.position;
    if (const auto canvases = world.part<Canvases>().inOrder(); !canvases.empty()) {
        Vec2 point = canvases.front()->fromPixels(input.position);
        event.move = point - event.point;
        event.point = point;
    }
    switch (input.kind) {
        case InputKind::PointerDown:
            if (touch.isDown) return;  // another button of the mouse
            event.button = input.button;
            return down(touch);
        case InputKind::PointerMove: return move(touch);
        case InputKind::PointerUp:
            // Only the button that began the touch ends it. A finger's touch is erased by up(), so
            // nothing may use it afterwards.
            if (touch.isDown && event.button == input.button) up(touch, false);
            return;
        case InputKind::PointerCancel: return up(touch, true);
        case InputKind::Wheel: event.wheel = input.wheel; return turnWheel(event);
        default: return;
    }
}

void PointerInput::turnWheel(PointerEvent& event) {
    const Vec2 turned = event.wheel;
    bool isTaken = false;
    for (Ref<Node> node = nodeAt(event.position); node && !isTaken; node = node->parent())
        tell<WheelHandler>(node, [&](WheelHandler& handler) {
            // Each handler gets the full turn, and takes it by setting wheel to zero. The climb
            // then ends with this node, though its other handlers are still told.
            event.wheel = turned;
            handler.wheelTurned(event);
            isTaken |= event.wheel == Vec2(0);
        });
}

void PointerInput::down(Touch& touch) {
    PointerEvent& event = touch.event;
    Node* over = nodeAt(event.position, event.pointer);
    hover(touch, over);
    touch.isDown = touch.isTap = true;
    event.isDragging = false;
    event.pressPosition = event.position, event.pressPoint = event.point;
    event.delta = event.move = Vec2(0);
    event.downTime = world.time.real;
    // These three may differ: for a button in a scrolling list, press and click go to the button
    // and the drag to the list.
    event.pressed = nearest<PressHandler>(over);
    touch.clickable = nearest<ClickHandler>(over);
    event.dragged = nearest<DragHandler>(over);
    // Comes before the handlers are told, so that a focus set in pointerDown() stays.
    if (focused && !(over && over->isInside(focused->node()))) setFocus(nullptr);
    // Every drag handler up to the root is asked, even after one has caught the touch. This has to
    // precede pointerDown(), because a caught touch presses nothing; it can still become a drag.
    for (Ref<Node> node = over; node; node = node->parent())
        tell<DragHandler>(node, [&](DragHandler& handler) { touch.isTap &= !handler.caught(event); });
    if (!touch.isTap) event.pressed = nullptr;
    tell<PressHandler>(event.pressed, [&](PressHandler& handler) { handler.pointerDown(event); });
}

void PointerInput::move(Touch& touch) {
    PointerEvent& event = touch.event;
    hover(touch, nodeAt(event.position, event.pointer));
    if (!touch.isDown || event.button != 0 || !event.dragged) return;
    if (!event.isDragging) {
        // Measured from where the pointer went down, not from the last event, so a slow movement
        // adds up to a drag too.
        if (glm::length(event.position - event.pressPosition) < float(dragThreshold())) return;
        // Set before pointerUp() goes out, so that a handler can tell a drag taking over from a
        // real release.
        event.isDragging = true;
        // The drag takes the touch away from whatever was pressed, unless that is what is dragged.
        if (!(event.pressed == event.dragged)) {
            tell<PressHandler>(event.pressed, [&](PressHandler& handler) { handler.pointerUp(event); });
            event.pressed = nullptr;
            touch.isTap = false;
        }
        // The event that crosses the threshold brings both dragBegan() and dragged().
        tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.dragBegan(event); });
    }
    tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.dragged(event); });
}

void PointerInput::up(Touch& touch, bool isCancelled) {
    PointerEvent& event = touch.event;
    // Makes a second up, or a cancel after it, do nothing.
    if (!std::exchange(touch.isDown, false)) return;
    Node* over = nodeAt(event.position, event.pointer);
    event.over = over;
    tell<PressHandler>(event.pressed, [&](PressHandler& handler) { handler.pointerUp(event); });
    // A click needs the release to be over the same click handler as the press. The dragging test
    // matters where one node is pressed and dragged: there isTap stays true.
    if (touch.isTap && !isCancelled && !event.isDragging && touch.clickable &&
        touch.clickable == nearest<ClickHandler>(over))
        tell<ClickHandler>(touch.clickable, [&](ClickHandler& handler) { handler.pointerClicked(event); });
    // Also after a cancel, so that each drag that began gets its end.
    if (event.isDragging) tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.dragEnded(event); });
    event.isDragging = false;
    event.pressed = event.dragged = touch.clickable = nullptr;
    if (event.pointer == InputEvent::mouse) return;  // stays where it is
    hover(touch, nullptr);
    std::erase_if(touches, [&](auto& each) { return each.get() == &touch; });
}

void PointerInput::hover(Touch& touch, Node* over) {
    // Nothing under the pointer is no reason to stop while nodes are still listed as hovered: up()
    // has already stored the new node in event.over, and they have yet to hear pointerLeft().
    if (touch.event.over == over && (over || touch.hovered.empty())) return;
    touch.event.over = over;
    std::vector<Ref<Node>> now;
    for (Node* node = nearest<HoverHandler>(over); node; node = nearest<HoverHandler>(node->parent()))
        now.emplace_back(node);
    auto before = std::exchange(touch.hovered, now);
    auto has = [](const std::vector<Ref<Node>>& list, const Ref<Node>& node) {
        return std::ranges::find(list, node) != list.end();
    };
    // Leaving is told from the inside out, then entering from the outside in. Nodes in both lists
    // hear nothing: between two buttons of one panel, the panel stays entered.
    for (auto& node : before)
        if (node && !has(now, node))
            tell<HoverHandler>(node, [&](HoverHandler& handler) { handler.pointerLeft(touch.event); });
    for (std::size_t i = now.size(); i-- > 0;)
        if (now[i] && !has(before, now[i]))
            tell<HoverHandler>(now[i], [&](HoverHandler& handler) { handler.pointerEntered(touch.event); });
}

void PointerInput::setFocus(Component* component) {
    // The new focus is stored before listeners hear of it, and setting the same component again
    // tells nobody.
    if (std::exchange(focused, component) != component) focusChanged(component);
}

}
