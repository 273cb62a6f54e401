#include "engine/interface/PointerInput.h"

#include "engine/device/Device.h"
#include "engine/interface/Canvas.h"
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
    if (!node) return;
    std::vector<Ref<Component>> parts;
    for (auto& part : node->components())
        if (part->isActive() && dynamic_cast<Handler*>(part.get())) parts.emplace_back(part.get());
    for (auto& part : parts)
        if (part) call(*dynamic_cast<Handler*>(part.get()));
}

bool handlesTouches(const Node& node) {
    return std::ranges::any_of(node.components(), [](auto& part) {
        return part->isActive() && (dynamic_cast<PressHandler*>(part.get()) ||
                                    dynamic_cast<ClickHandler*>(part.get()) || dynamic_cast<DragHandler*>(part.get()));
    });
}

// How far the point lies outside, in units; 0 within.
float distanceTo(const Element& element, Vec2 point) {
    const Vec2 own(element.node().toLocal(Vec3(point, 0)));
    return glm::length(own - glm::clamp(own, element.rect().min, element.rect().max));
}

constexpr float fingertip = 96;  // units
bool isBeside(const Element& element, Vec2 point) {
    const Vec2 own(element.node().toLocal(Vec3(point, 0))),
        missing = glm::max(Vec2(fingertip) - element.extent(), Vec2(0)) * 0.5f;
    return missing != Vec2(0) && Rect{element.rect().min - missing, element.rect().max + missing}.contains(own);
}

}

PointerInput::PointerInput(World& world) : world(world) {
    world.part<Input>().happened.subscribe(&owner, [this](const InputEvent& event) { handle(event); });
}

int PointerInput::dragThreshold() const {
    return threshold ? threshold : std::max(5, int(world.settings().device->screen().dotsPerInch * thresholdInches));
}

PointerInput::Hits PointerInput::hitsAt(Vec2 pixels) {
    Hits hits;
    float nearestSoFar = fingertip;
    auto search = [&](auto& self, Element& element, Vec2 point, bool blocks) -> void {
        if (element.opacity && element.opacity->isActive())
            blocks = element.opacity->blocksRaycasts && (blocks || element.opacity->ignoresParentGroups);
        if (element.mask && element.mask->isActive() && !element.worldRect().contains(point)) {
            // Its own frame may still be touched, what is inside not.
        } else {
            std::vector<Element*> children;
            element.eachChild([&](Element& child) { children.push_back(&child); });
            for (std::size_t i = children.size(); i-- > 0;) self(self, *children[i], point, blocks);
        }
        if (!blocks) return;
        if (const float distance = distanceTo(element, point); distance > 0) {
            const bool isNearer = hits.exact.empty() && distance < nearestSoFar && isBeside(element, point);
            if (isNearer && element.node().get<ClickHandler>()) hits.beside = &element.node(), nearestSoFar = distance;
            return;
        }
        bool shows = std::ranges::any_of(
            element.graphics, [](Graphic* graphic) { return graphic->isActive() && graphic->catchesTouches; });
        if (shows || handlesTouches(element.node())) hits.exact.push_back(&element.node());
    };
    auto canvases = world.findAll<Canvas>();
    std::ranges::stable_sort(canvases, {}, &Canvas::order);
    for (std::size_t i = canvases.size(); i-- > 0;) {
        canvases[i]->layOutNow();
        search(search, canvases[i]->element(), canvases[i]->fromPixels(pixels), true);
    }
    return hits;
}

std::vector<Node*> PointerInput::nodesAt(Vec2 pixels) { return hitsAt(pixels).exact; }

Node* PointerInput::nodeAt(Vec2 pixels) {
    const Hits hits = hitsAt(pixels);
    Node* front = hits.exact.empty() ? nullptr : hits.exact.front();
    return hits.beside && !nearest<ClickHandler>(front) ? hits.beside : front;
}

bool PointerInput::isOverInterface(int pointer) const {
    for (auto& touch : touches)
        if (touch->event.pointer == pointer && touch->isDown)
            return bool(touch->event.over) || bool(touch->event.pressed);
    return false;
}

PointerInput::Touch& PointerInput::touchOf(const InputEvent& input) {
    for (auto& touch : touches)
        if (touch->event.pointer == input.pointer) return *touch;
    touches.push_back(std::make_unique<Touch>());
    touches.back()->event.pointer = input.pointer;
    touches.back()->event.position = input.position;
    return *touches.back();
}

void PointerInput::handle(const InputEvent& input) {
    if (input.kind >= InputKind::KeyDown) return;  // the keyboard's
    Touch& touch = touchOf(input);
    PointerEvent& event = touch.event;
    event.delta = input.position - event.position;
    event.position = input.position;
    if (Canvas* canvas = world.find<Canvas>()) {
        Vec2 point = canvas->fromPixels(input.position);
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
            if (touch.isDown && event.button == input.button) up(touch, false);
            return;
        case InputKind::PointerCancel: return up(touch, true);
        case InputKind::Wheel:
            event.wheel = input.wheel;
            return tell<WheelHandler>(nearest<WheelHandler>(nodeAt(input.position)),
                                      [&](WheelHandler& handler) { handler.wheelTurned(event); });
        default: return;
    }
}

void PointerInput::down(Touch& touch) {
    PointerEvent& event = touch.event;
    Node* over = nodeAt(event.position);
    hover(touch, over);
    touch.isDown = touch.isTap = true;
    event.isDragging = false;
    event.pressPosition = event.position, event.pressPoint = event.point;
    event.delta = event.move = Vec2(0);
    event.downTime = world.time.real;
    event.pressed = nearest<PressHandler>(over);
    touch.clickable = nearest<ClickHandler>(over);
    event.dragged = nearest<DragHandler>(over);
    if (focused && !(over && over->isInside(focused->node()))) setFocus(nullptr);
    for (Ref<Node> node = over; node; node = node->parent())
        tell<DragHandler>(node, [&](DragHandler& handler) { touch.isTap &= !handler.caught(event); });
    if (!touch.isTap) event.pressed = nullptr;
    tell<PressHandler>(event.pressed, [&](PressHandler& handler) { handler.pointerDown(event); });
}

void PointerInput::move(Touch& touch) {
    PointerEvent& event = touch.event;
    hover(touch, nodeAt(event.position));
    if (!touch.isDown || event.button != 0 || !event.dragged) return;
    if (!event.isDragging) {
        if (glm::length(event.position - event.pressPosition) < float(dragThreshold())) return;
        event.isDragging = true;
        // The drag takes the touch away from whatever was pressed, unless that is what is dragged.
        if (!(event.pressed == event.dragged)) {
            tell<PressHandler>(event.pressed, [&](PressHandler& handler) { handler.pointerUp(event); });
            event.pressed = nullptr;
            touch.isTap = false;
        }
        tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.dragBegan(event); });
    }
    tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.dragged(event); });
}

void PointerInput::up(Touch& touch, bool isCancelled) {
    PointerEvent& event = touch.event;
    if (!std::exchange(touch.isDown, false)) return;
    Node* over = nodeAt(event.position);
    event.over = over;
    tell<PressHandler>(event.pressed, [&](PressHandler& handler) { handler.pointerUp(event); });
    if (touch.isTap && !isCancelled && !event.isDragging && touch.clickable &&
        touch.clickable == nearest<ClickHandler>(over))
        tell<ClickHandler>(touch.clickable, [&](ClickHandler& handler) { handler.pointerClicked(event); });
    if (event.isDragging) tell<DragHandler>(event.dragged, [&](DragHandler& handler) { handler.dragEnded(event); });
    event.isDragging = false;
    event.pressed = event.dragged = touch.clickable = nullptr;
    if (event.pointer == InputEvent::mouse) return;  // stays where it is
    hover(touch, nullptr);
    std::erase_if(touches, [&](auto& each) { return each.get() == &touch; });
}

void PointerInput::hover(Touch& touch, Node* over) {
    if (touch.event.over == over && (over || touch.hovered.empty())) return;
    touch.event.over = over;
    std::vector<Ref<Node>> now;
    for (Node* node = nearest<HoverHandler>(over); node; node = nearest<HoverHandler>(node->parent()))
        now.emplace_back(node);
    auto before = std::exchange(touch.hovered, now);
    auto has = [](const std::vector<Ref<Node>>& list, const Ref<Node>& node) {
        return std::ranges::find(list, node) != list.end();
    };
    for (auto& node : before)
        if (node && !has(now, node))
            tell<HoverHandler>(node, [&](HoverHandler& handler) { handler.pointerLeft(touch.event); });
    for (std::size_t i = now.size(); i-- > 0;)
        if (now[i] && !has(before, now[i]))
            tell<HoverHandler>(now[i], [&](HoverHandler& handler) { handler.pointerEntered(touch.event); });
}

void PointerInput::setFocus(Component* component) {
    if (focused == component) return;
    focused = component;
    focusChanged(component);
}

}
