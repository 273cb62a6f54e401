/*
 * Fits elements to one another: sizes to a ratio, followers to a leader, pointers to a target,
 * emitters to a rectangle and fill amounts to a rotation. Work that has to wait is given to
 * DelayedActionDispatcher under the component's own address, and each component that does so
 * cancels it when it is disabled or destroyed. Following, pointing and overlap tests are worked
 * out anew in each lateUpdate() from the present places and sizes, and are skipped while an
 * element they need is missing.
 */
#include "ui/repertoire/PlacementSetters.h"

#include "ui/widgets/messengers/DelayedActionDispatcher.h"

namespace Game {

namespace {
const ComponentClass<LayoutElementAspectRatio> aspectRatioClass("LayoutElementAspectRatio");
const ComponentClass<LayoutItemEvent> layoutItemEventClass("LayoutItemEvent");
const ComponentClass<LayoutItemEventManager> layoutItemEventManagerClass("LayoutItemEventManager");
const ComponentClass<MatchRectPosition> matchRectPositionClass("MatchRectPosition");
const ComponentClass<RectLookAtTarget> rectLookAtTargetClass("RectLookAtTarget");
struct RectLookAtWorldPosition : RectLookAtTarget {  // another name for the same
    static void describe(Fields<RectLookAtWorldPosition>& f) { f.inherit<RectLookAtTarget>(); }
};
const ComponentClass<RectLookAtWorldPosition> rectLookAtWorldClass("RectLookAtWorldPosition");
const ComponentClass<RectOverlapTarget> rectOverlapTargetClass("RectOverlapTarget");
const ComponentClass<RectOverlapEvent> rectOverlapEventClass("RectOverlapEvent");
const ComponentClass<RectSizeToParticleSystem> rectSizeToParticlesClass("RectSizeToParticleSystem");
const ComponentClass<LayerSetter> layerSetterClass("LayerSetter");
const ComponentClass<RuntimeObjectName> runtimeObjectNameClass("RuntimeObjectName");
const ComponentClass<SwingCurlIndicator> swingCurlIndicatorClass("SwingCurlIndicator");
}

void LayoutElementAspectRatio::describe(Fields<LayoutElementAspectRatio>& f) {
    f.optional("layoutElement", &LayoutElementAspectRatio::layoutElement);
    f.optional("rectTransform", &LayoutElementAspectRatio::rectTransform);
    f("aspectRatio", &LayoutElementAspectRatio::aspectRatio);
    f("maintainDimension", &LayoutElementAspectRatio::maintainDimension);
    f.method("SetLayoutElement", &LayoutElementAspectRatio::SetLayoutElement);
}
void LayoutElementAspectRatio::enabled() {
    if (!layoutElement) layoutElement = node().get<LayoutElement>();
    DelayedActionDispatcher::start(
        this, [this] { SetLayoutElement(); }, 2);
}
void LayoutElementAspectRatio::disabled() { DelayedActionDispatcher::cancel(this); }
void LayoutElementAspectRatio::SetLayoutElement() {
    const Element* own = rectTransform ? rectTransform.get() : Element::of(node());
    // A ratio of zero or less is refused, as the division below would give an infinite or negative
    // size.
    if (!own || !layoutElement || aspectRatio <= 0) return;
    const bool setsHeight = maintainDimension == Dimensions::height;
    // With maintainDimension at height, a width of 300 and a ratio of 1.5 give a height of 200.
    // The result becomes both the minimum and the preferred size.
    const float size = (setsHeight ? own->width() : own->height()) / aspectRatio;
    (setsHeight ? layoutElement->minHeight : layoutElement->minWidth) = size;
    setsHeight ? layoutElement->setPreferredHeight(size) : layoutElement->setPreferredWidth(size);
}

void LayoutItemEvent::describe(Fields<LayoutItemEvent>& f) {
    f.event("OnEnter", &LayoutItemEvent::OnEnter);
    f.event("OnExit", &LayoutItemEvent::OnExit);
    f.method("SendEnterMessage", &LayoutItemEvent::SendEnterMessage);
    f.method("SendExitMessage", &LayoutItemEvent::SendExitMessage);
}
void LayoutItemEvent::SendEnterMessage(float delay) {
    DelayedActionDispatcher::start(
        this, [this] { OnEnter(); }, delay);
}
void LayoutItemEvent::SendExitMessage(float delay) {
    DelayedActionDispatcher::start(
        this, [this] { OnExit(); }, delay);
}
// A message still waiting would call into a component that is gone.
void LayoutItemEvent::destroyed() { DelayedActionDispatcher::cancel(this); }

void LayoutItemEventManager::describe(Fields<LayoutItemEventManager>& f) {
    f("enterDelayIncrement", &LayoutItemEventManager::enterDelayIncrement);
    f("exitDelayIncrement", &LayoutItemEventManager::exitDelayIncrement);
    f.method("TriggerMessages", &LayoutItemEventManager::TriggerMessages);
}
void LayoutItemEventManager::TriggerMessages(bool enter) {
    float count = 0;
    for (LayoutItemEvent* item : node().findAllBelow<LayoutItemEvent>(Inactive::Include)) {
        // Counted before use, so even the first item waits one step: with an increment of 0.1 the
        // delays are 0.1, 0.2 and 0.3.
        ++count;
        enter ? item->SendEnterMessage(count * enterDelayIncrement) : item->SendExitMessage(count * exitDelayIncrement);
    }
}

void MatchRectPosition::describe(Fields<MatchRectPosition>& f) {
    f.optional("leaderRect", &MatchRectPosition::leaderRect);
    f("followerRects", &MatchRectPosition::followerRects);
    f.method("SetFollowerRectsActive", &MatchRectPosition::SetFollowerRectsActive);
}
void MatchRectPosition::SetFollowerRectsActive(bool active) {
    for (auto& follower : followerRects)
        if (follower) follower->node().setActive(active);
}
void MatchRectPosition::lateUpdate() {
    if (!leaderRect) return;
    for (auto& follower : followerRects) {
        if (!follower || !follower->parent()) continue;
        const Node& parent = follower->parent()->node();
        // Both positions are brought into the follower's parent, since the anchored position
        // counts in those units. A leader at 50 and a follower at 20 there give a way of 30, which
        // is added to the follower's place.
        const Vec2 way(parent.toLocal(leaderRect->node().position()) - parent.toLocal(follower->node().position()));
        // Width and height are copied as plain numbers, without conversion between the scales of
        // the two parents.
        if (follower->width() != leaderRect->width()) follower->setSizeAlong(Element::X, leaderRect->width());
        if (follower->height() != leaderRect->height()) follower->setSizeAlong(Element::Y, leaderRect->height());
        if (way != Vec2(0)) follower->setAnchoredPosition(follower->anchoredPosition() + way);
    }
}

void RectLookAtTarget::describe(Fields<RectLookAtTarget>& f) {
    f("lookAt", &RectLookAtTarget::lookAt);
    f("stretch", &RectLookAtTarget::stretch);
    f.optional("targetRect", &RectLookAtTarget::targetRect);
    f.optional("pointerRect", &RectLookAtTarget::pointerRect);
    f("padding", &RectLookAtTarget::padding);
}
void RectLookAtTarget::lateUpdate() {
    if (!lookAt || !targetRect) return;
    const Vec2 way(targetRect->node().position() - node().position());
    // On the very same spot there is no direction, so the last rotation stays.
    if (way == Vec2(0)) return;
    // Turns the upward axis towards the target. A target straight to the right, such as way (1,
    // 0), gives atan2(-1, 0), a quarter turn clockwise.
    node().setRotation(glm::angleAxis(std::atan2(-way.x, way.y), Vec3(0, 0, 1)));
    Element* pointer = pointerRect ? &*pointerRect : Element::of(node());
    if (!stretch || !pointer || !pointer->parent()) return;
    const Node& parent = pointer->parent()->node();
    // Measured in the units of the pointer's parent, in which its size is set. A distance of 120
    // with a padding of 20 gives a length of 100; a distance of 15 gives 0 instead of -5.
    const float distance =
        glm::distance(parent.toLocal(targetRect->node().position()), parent.toLocal(pointer->node().position()));
    pointer->setSizeAlong(Element::Y, std::max(distance - padding, 0.0f));
}

void RectOverlapEvent::describe(Fields<RectOverlapEvent>& f) {
    f.event("onOverlapTrue", &RectOverlapEvent::onOverlapTrue);
    f.event("onOverlapFalse", &RectOverlapEvent::onOverlapFalse);
    f.optional("toggle", &RectOverlapEvent::toggle);
    f.optional("targetRect", &RectOverlapEvent::targetRect);
}
void RectOverlapEvent::created() {
    // A marked element above takes the place of a named targetRect. Without one the named element
    // stays.
    if (auto* marked = node().findAbove<RectOverlapTarget>()) targetRect = Element::of(marked->node());
}
// Waits for the first layout, because before it all elements lie on top of each other.
void RectOverlapEvent::started() {
    if (Element* own = Element::of(node())) own->layOutNow();
}
void RectOverlapEvent::lateUpdate() {
    Element* own = Element::of(node());
    if (!own || !targetRect) return;
    const Rect mine = own->worldRect(), other = targetRect->worldRect();
    // The comparison is strict, so rectangles that only share an edge, such as 0 to 10 and 10 to
    // 20, do not overlap. One of the two events is sent in each pass, not only on a change.
    const bool overlaps =
        glm::all(glm::greaterThan(mine.max, other.min)) && glm::all(glm::greaterThan(other.max, mine.min));
    if (toggle) toggle->setOn(overlaps);
    (overlaps ? onOverlapTrue : onOverlapFalse)();
}

void RectSizeToParticleSystem::describe(Fields<RectSizeToParticleSystem>& f) {
    f.optional("rectTransform", &RectSizeToParticleSystem::rectTransform);
    f.optional("particles", &RectSizeToParticleSystem::particles);
    f("runConstantly", &RectSizeToParticleSystem::runConstantly);
    f.method("SetEmitterShapeSize", &RectSizeToParticleSystem::SetEmitterShapeSize);
}
void RectSizeToParticleSystem::SetEmitterShapeSize() {
    if (!particles) particles = node().get<ParticleSystem>();
    const Element* own = rectTransform ? rectTransform.get() : Element::of(node());
    if (own && particles) particles->area = own->extent();
}
void RectSizeToParticleSystem::enabled() {
    DelayedActionDispatcher::start(
        this, [this] { SetEmitterShapeSize(); }, 1);
}
void RectSizeToParticleSystem::disabled() { DelayedActionDispatcher::cancel(this); }
void RectSizeToParticleSystem::update() {
    // Without runConstantly the area is set once after enabling and whenever SetEmitterShapeSize()
    // is called.
    if (runConstantly) SetEmitterShapeSize();
}

void LayerSetter::OnSetLayerNow() {
    // A negative number leaves the layers as they are.
    if (layerNumber >= 0) node().setLayerBelow(layerNumber);
}
void RuntimeObjectName::created() {
    if (!runtimeName.empty()) node().rename(runtimeName);
}

void SwingCurlIndicator::describe(Fields<SwingCurlIndicator>& f) {
    f.optional("leftImage", &SwingCurlIndicator::leftImage);
    f.optional("rightImage", &SwingCurlIndicator::rightImage);
    f.optional("rotationTransform", &SwingCurlIndicator::rotationTransform);
}
void SwingCurlIndicator::created() {
    for (auto& image : {leftImage, rightImage})
        if (image) image->setFillAmount(0);
}
void SwingCurlIndicator::update() {
    constexpr float unseen = 1e-6f;
    if (!rotationTransform || !leftImage || !rightImage) return;
    const float angle = rotationTransform->rotation().z;  // the sine of half of it
    // Compares with the last angle shown, not with the last frame's, so a slow turn adds up until
    // it is large enough to show.
    if (std::abs(angle - lastAngle) <= unseen) return;
    lastAngle = angle;
    // A turn of 60 degrees about z gives 0.5 and a full image; 30 degrees give about 0.26 and an
    // image about half full. Negative values fill the left image and positive ones the right,
    // while the other is cut to 0.
    leftImage->setFillAmount(std::clamp(-2 * angle, 0.0f, 1.0f));
    rightImage->setFillAmount(std::clamp(2 * angle, 0.0f, 1.0f));
}

}
