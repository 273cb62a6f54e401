#include "engine/interface/ScrollView.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/PointerInput.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<ScrollView> scrollViewClass("ScrollView");
constexpr float restingSpeed = 1;  // units a second
constexpr float seenSpeed = 150;   // units a second; slower ones look as if they rested
constexpr float wheelStep = 120;   // units a notch
constexpr float speedShare = 10;   // of the finger's speed taken over a second of dragging

// Beyond an end the content follows ever less, and never by more than the window's size.
float stretched(float way, float window) {
    return (1 - 1 / (std::abs(way) * 0.55f / window + 1)) * window * (way < 0 ? -1.0f : 1.0f);
}

// In the window's own units: on a narrow screen the whole interface is drawn smaller, and the finger goes further.
Vec2 inside(const Element& window, Vec2 point) { return Vec2(window.node().toLocal(Vec3(point, 0))); }

}

void ScrollView::describe(Fields<ScrollView>& f) {
    f.optional("horizontal", &ScrollView::horizontal);
    f.optional("vertical", &ScrollView::vertical);
    f.optional("movement", &ScrollView::movement);
    f.optional("inertia", &ScrollView::inertia);
    f.optional("slowdown", &ScrollView::slowdown);
    f.optional("elasticity", &ScrollView::elasticity);
    f.optional("viewport", &ScrollView::viewport);
    f.optional("content", &ScrollView::content);
    f.event("onValueChanged", &ScrollView::onValueChanged);
}

void ScrollView::created() {
    Element::on(node());
    for (Node* child : window().node().children())
        if (!content) content = child->get<Element>();  // it comes to life after this
    if (content && horizontal) content->outgrowsParent = true;
}

// The content's edges as the window sees them.
Vec2 ScrollView::beyond(Vec2 shift) const {
    if (!content) return Vec2(0);
    Rect view = window().rect(), box = content->rect();
    auto corner = [&](Vec2 point) {
        return Vec2(window().node().toLocal(content->node().toWorld(Vec3(point, 0)))) + shift;
    };
    Rect seen = {corner(box.min), corner(box.max)};
    Vec2 back(0);
    for (int axis : {0, 1}) {
        if (!(axis == 0 ? horizontal : vertical)) continue;
        bool isShort = seen.size()[axis] <= view.size()[axis] + 0.01f;  // stays at the start: left, or the top
        float start = view.min[axis] - seen.min[axis], end = view.max[axis] - seen.max[axis];
        if (isShort)
            back[axis] = axis == 0 ? start : end;
        else if (start < 0)
            back[axis] = start;
        else if (end > 0)
            back[axis] = end;
    }
    return back;
}

Vec2 ScrollView::within(Vec2 position) const {
    return content ? position + beyond(position - content->anchoredPosition()) : position;
}

Vec2 ScrollView::normalizedPosition() const {
    if (!content) return {0, 1};
    Vec2 hidden = content->extent() - window().extent(), result(0, 1);
    Vec2 start =
        Vec2(window().node().toLocal(content->node().toWorld(Vec3(content->rect().min, 0)))) - window().rect().min;
    for (int axis : {0, 1})
        if (hidden[axis] > 0.01f) result[axis] = -start[axis] / hidden[axis];
    return result;
}

void ScrollView::setNormalizedPosition(Vec2 position) {
    if (!content) return;
    Vec2 hidden = glm::max(content->extent() - window().extent(), Vec2(0));
    Vec2 way = (normalizedPosition() - position) * hidden;
    if (!horizontal) way.x = 0;
    if (!vertical) way.y = 0;
    setContentPosition(content->anchoredPosition() + way);
    report();
}

void ScrollView::setContentPosition(Vec2 position) {
    if (!content) return;
    Vec2 now = content->anchoredPosition();
    if (!horizontal) position.x = now.x;
    if (!vertical) position.y = now.y;
    if (position == now) return;
    if (dragging && !dragHandled) {
        Canvas* canvas = window().canvas();
        float slip = float(world().part<PointerInput>().dragThreshold()) / (canvas ? canvas->pixelsPerUnit() : 1);
        dragHandled = std::max(std::abs(position.x - now.x), std::abs(position.y - now.y)) > slip;
    }
    content->setAnchoredPosition(position);
}

void ScrollView::report() {
    Vec2 now = content ? content->anchoredPosition() : Vec2(0);
    if (std::exchange(lastReported, now) != now) onValueChanged(normalizedPosition());
}

void ScrollView::stopMovement() {
    speed = Vec2(0);
    gliding.kill();
    if (auto open = std::exchange(glide, {})) open->resolve();
}

Promise<> ScrollView::scrollTo(Vec2 position, Seconds duration, Ease ease) {
    stopMovement();
    window().layOutNow();
    glideTo = within(position);
    if (!content || duration.count() <= 0) {
        setContentPosition(glideTo);
        report();
        return Promise<>::resolved();
    }
    Promise<> done;
    glide = done;
    glideFrom = content->anchoredPosition();
    gliding =
        tween(this, 0.0f, 1.0f, duration, [this](float share) { setContentPosition(mix(glideFrom, glideTo, share)); })
            .ease(ease)
            .onRealTime();
    gliding.onComplete([this] { stopMovement(); });
    return done;
}

void ScrollView::shiftContent(Vec2 by) {
    if (!content) return;
    for (Vec2* place : {&startPosition, &lastPosition, &glideFrom, &glideTo}) *place += by;
    content->setAnchoredPosition(content->anchoredPosition() + by);
}

Promise<> ScrollView::bringIntoView(const Element& item, Seconds duration) {
    if (!content) return Promise<>::resolved();
    window().layOutNow();
    Rect view = window().worldRect(), box = item.worldRect();
    Vec2 way(0);
    for (int axis : {0, 1}) {
        if (box.min[axis] < view.min[axis]) way[axis] = view.min[axis] - box.min[axis];
        if (box.max[axis] + way[axis] > view.max[axis]) way[axis] = view.max[axis] - box.max[axis];
    }
    return scrollTo(content->anchoredPosition() + way, duration);
}

// --- touches

bool ScrollView::caught(PointerEvent& event) {
    if (event.button != 0 || dragging) return false;
    return glm::length(std::exchange(speed, Vec2(0))) > seenSpeed;
}

void ScrollView::pointerDown(PointerEvent& event) {
    if (event.button == 0) stopMovement();
}

void ScrollView::dragBegan(PointerEvent& event) {
    if (event.button != 0 || (dragging && event.pointer != finger) || !isActive() || !content) return;
    stopMovement();
    finger = event.pointer;
    dragging = true;
    dragHandled = false;
    pressedAt = inside(window(), event.point);
    startPosition = content->anchoredPosition();
}

void ScrollView::dragged(PointerEvent& event) {
    if (!dragging || event.pointer != finger || !isActive() || !content) return;
    Vec2 position = startPosition + inside(window(), event.point) - pressedAt;
    Vec2 back = beyond(position - content->anchoredPosition());
    if (movement != Movement::free) position += back;
    if (movement == Movement::elastic)
        for (int axis : {0, 1})
            if (back[axis] != 0) position[axis] -= stretched(back[axis], std::max(1.0f, window().extent()[axis]));
    setContentPosition(position);
}

void ScrollView::dragEnded(PointerEvent& event) {
    if (event.pointer == finger) dragging = dragHandled = false;
}

void ScrollView::wheelTurned(PointerEvent& event) {
    if (!content) return;
    Vec2 way(0);
    if (vertical) way.y = -event.wheel.y;
    // Most wheels only turn up and down: they also move what lies on its side.
    if (horizontal) way.x = event.wheel.x != 0 ? -event.wheel.x : vertical ? 0 : event.wheel.y;
    const Vec2 now = content->anchoredPosition(), next = within(now + way * wheelStep);
    if (way == Vec2(0) || glm::distance(now, next) < 0.01f) return;  // a view around this one may move instead
    stopMovement();
    setContentPosition(next);
    event.wheel = Vec2(0);
}

void ScrollView::moveOn() {
    if (!content) return;
    float seconds = node().world().time.realDelta;
    Vec2 position = content->anchoredPosition();
    if (dragging && inertia && seconds > 0) {
        Vec2 now = (position - lastPosition) / seconds;
        speed += (now - speed) * std::min(1.0f, seconds * speedShare);
    } else if (!dragging && !gliding.isActive()) {
        Vec2 back = movement == Movement::free ? Vec2(0) : beyond();
        if (back != Vec2(0) || speed != Vec2(0)) {
            for (int axis : {0, 1}) {
                if (movement == Movement::elastic && back[axis] != 0) {  // as a damped spring
                    float pull = 2 / std::max(0.01f, elasticity), step = std::min(seconds, 0.1f);
                    float decay = 1 / (1 + pull * step + 0.48f * pull * pull * step * step +
                                       0.235f * pull * pull * pull * step * step * step);
                    float away = -back[axis], swing = (speed[axis] + pull * away) * step;
                    speed[axis] = (speed[axis] - pull * swing) * decay;
                    float next = (away + swing) * decay;
                    if (std::abs(next) < 0.1f && std::abs(speed[axis]) < restingSpeed * 10) next = 0, speed[axis] = 0;
                    position[axis] += back[axis] + next;
                } else if (inertia) {
                    speed[axis] *= std::pow(slowdown, seconds);
                    if (std::abs(speed[axis]) < restingSpeed) speed[axis] = 0;
                    position[axis] += speed[axis] * seconds;
                } else {
                    speed[axis] = 0;
                }
            }
            if (movement == Movement::clamped) position = within(position);
            setContentPosition(position);
        }
    }
    lastPosition = content->anchoredPosition();
    report();
}

}
