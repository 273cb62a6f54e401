/*
 * Holds the moving parts of lists and screens: a scroll view that glides to an item, rows and
 * blocks that open and fold, and a list that slides in and out of a window. Each toggle flips its
 * state at once and kills the motion still running before it starts a new one. An opening row
 * tells its scroll view the height it will have, since it is still growing when the glide begins.
 */
#include "ui/repertoire/OpeningParts.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/math/Palette.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

const ComponentClass<KeepInView> keepInViewClass("KeepInView");
const ComponentClass<ExpandableItem> expandableItemClass("ExpandableItem");
const ComponentClass<CollapsibleLayout> collapsibleLayoutClass("CollapsibleLayout");
const ComponentClass<UIDropdown> uiDropdownClass("UIDropdown");
// In a frame of 0.016 seconds this takes 0.12 of the way that is left, so the glide slows down as
// it nears its goal.
constexpr float glideSpeed = 7.5f;   // share of the remaining way that is taken in a second
constexpr float arrived = 0.005f;    // units
constexpr double growingTime = 0.5;  // seconds in which an item that opens may still make its list longer

void KeepInView::created() {
    if (!scrollRect) scrollRect = node().get<ScrollView>();
}

void KeepInView::goToItem(const Element& target, bool instant) {
    if (scrollRect) goToItem(target, scrollRect->horizontal ? target.width() : target.height(), instant);
}

void KeepInView::goToItem(const Element& target, float size, bool instant) {
    if (!scrollRect || !scrollRect->content) return;
    Element& panel = *scrollRect->content;
    // Items added or resized just before have no valid place until the layout has run.
    if (Canvas* canvas = panel.canvas()) canvas->layOutNow();
    auto axis = scrollRect->horizontal ? Element::X : Element::Y;
    // The start is the left edge, or the upper one.
    auto startOf = [axis](const Rect& rect) {
        return axis == Element::X ? Vec3(rect.min.x, 0, 0) : Vec3(0, rect.max.y, 0);
    };
    Vec3 way = panel.node().toLocal(target.node().toWorld(startOf(target.rect()))) - startOf(panel.rect());
    float start = axis == Element::X ? way.x : -way.y, window = scrollRect->window().extent()[axis];
    // An item of 100 that starts at 500 in a window of 300 gives 500 + 100 - 300 = 300. For an
    // item near the beginning the result is below zero, and the next line holds it at 0.
    if (alignToEnd && size <= window) start += size - window;
    start = std::max(0.0f, start);
    lerpTarget = panel.anchoredPosition();
    lerpTarget[axis] = axis == Element::X ? -start : start;
    lerp = !instant;
    began = world().time.real;
    if (instant) panel.setAnchoredPosition(scrollRect->within(lerpTarget));
}

void KeepInView::update() {
    if (!lerp || !scrollRect || !scrollRect->content) return;
    scrollRect->stopMovement();
    Element& panel = *scrollRect->content;
    Vec2 at = panel.anchoredPosition(), to = scrollRect->within(lerpTarget);
    at = mix(at, to, std::clamp(world().time.delta * glideSpeed, 0.0f, 1.0f));
    panel.setAnchoredPosition(at);
    // lerpTarget is kept uncut. If 400 is asked for and the list allows only 250 so far, the glide
    // stays on for up to half a second and follows the list as it grows. After that it ends at
    // what the list allows.
    bool mayGrow = to != lerpTarget && world().time.real - began < growingTime;
    if (glm::length(at - to) < arrived && !mayGrow) lerp = false;
}

static constexpr Color openColor = Palette::turf, closedColor = Palette::moss;

void ExpandableItem::describe(Fields<ExpandableItem>& f) {
    f.optional("keepInView", &ExpandableItem::keepInView);
    f("contentMask", &ExpandableItem::contentMask);
    f("content", &ExpandableItem::content);
    f.optional("arrow", &ExpandableItem::arrow);
    f.optional("layoutElement", &ExpandableItem::layoutElement);
    f.optional("animationLength", &ExpandableItem::animationLength);
    f.method("toggle", &ExpandableItem::toggle);
}

void ExpandableItem::started() {
    // The search starts at the parent, so a KeepInView on the row itself is not taken.
    if (!keepInView && node().parent()) keepInView = node().parent()->findAbove<KeepInView>();
    // Read once at the start, so that the half turns begin from the same pose and do not add up.
    if (arrow) arrowRest = arrow->node().localRotation();
}

// The height of what lies above the mask, such as the row's head. It stays visible.
float ExpandableItem::heightAboveMask() const {
    // With the row's top at 0 and the mask's top at -40, both in the row's own coordinates, this
    // gives 40.
    float top = node().toLocal(contentMask->node().toWorld(Vec3(0, contentMask->rect().max.y, 0))).y;
    return Element::of(node())->rect().max.y - top;
}

void ExpandableItem::toggle() {
    contentMask->layOutNow();
    const Seconds duration = world().part<MotionSetting>().ofMove(Seconds(animationLength));
    expanded = !expanded;
    Vec2 to = expanded ? content->sizeDelta() : Vec2(0);  // so that a mask as wide as its row stays as wide
    // Content of 200 under a head of 40 makes the row 240 when open and 40 when folded.
    float height = to.y + heightAboveMask();
    // Two motions writing the same value would pull against each other. The mask and the arrow
    // start again from their present size and turn, so a toggle midway does not make them jump.
    for (Tween* each : {&opening, &growing, &turning}) each->kill();
    opening = tween(this, contentMask->sizeDelta(), to, duration, [this](Vec2 size) {
                  if (contentMask) contentMask->setSizeDelta(size);
              }).onRealTime();
    if (layoutElement) growing = layoutElement->growTo(height, duration);
    if (arrow) {
        Quat turned = expanded ? arrowRest * eulerRotation({180, 0, 0}) : arrowRest;
        turning = tween(this, arrow->node().localRotation(), turned, duration, [this](Quat turn) {
                      if (arrow) arrow->node().setLocalRotation(turn);
                  }).onRealTime();
        arrow->setColor(expanded ? openColor : closedColor);
    }
    if (!keepInView) return;
    // Passes the final height, as the row itself is still small at this moment. Folding stops a
    // glide that is under way.
    if (expanded)
        keepInView->goToItem(*Element::of(node()), height);
    else
        keepInView->cancel();
}

static constexpr Seconds foldTime = 0.2s;

void CollapsibleLayout::describe(Fields<CollapsibleLayout>& f) {
    f.property("fullHeight", &CollapsibleLayout::fullHeight, &CollapsibleLayout::setFullHeight);
    f.optional("toggleButton", &CollapsibleLayout::toggle);
    f.method("handleToggle", &CollapsibleLayout::handleToggle);
}

void CollapsibleLayout::created() {
    layoutElement = node().getOrAdd<LayoutElement>();
    if (openHeight > 0) layoutElement->setPreferredHeight(openHeight);
    setToggleButton(toggle.get());
}

void CollapsibleLayout::setFullHeight(float height) {
    openHeight = height;
    // Before created() there is no layout element. The height is then only remembered, and
    // created() applies it.
    if (layoutElement) layoutElement->setPreferredHeight(height);
}

void CollapsibleLayout::setToggleButton(Button* button) {
    // Also runs when created() passes in the button that is already set. Unsubscribing first keeps
    // one click from toggling twice.
    if (toggle) toggle->onClick.unsubscribe(this);
    toggle = button;
    if (toggle) toggle->onClick.subscribe(this, [this] { handleToggle(); });
    showArrow();
}

void CollapsibleLayout::handleToggle() {
    collapsed = !collapsed;
    folding.kill();
    folding = layoutElement->growTo(collapsed ? 0 : openHeight, world().part<MotionSetting>().ofMove(foldTime))
                  .ease(Ease::outCubic);
    showArrow();
}

void CollapsibleLayout::showArrow() {
    if (!toggle) return;
    for (Node* child : toggle->node().children())
        if (auto* label = child->findBelow<Label>(Inactive::Include)) return label->setText(collapsed ? "↓" : "↑");
}

void UIDropdown::describe(Fields<UIDropdown>& f) {
    f.optional("trigger", &UIDropdown::trigger);
    f.optional("listItem", &UIDropdown::listItem);
    f.optional("viewport", &UIDropdown::viewport);
    f.optional("content", &UIDropdown::content);
    f.optional("viewportPadding", &UIDropdown::viewportPadding);
    f.optional("animationLength", &UIDropdown::animationLength);
    f.optional("reverseAnimation", &UIDropdown::reverseAnimation);
    f.event("onDropDownToggled", &UIDropdown::onDropDownToggled);
    f.method("toggleDropDown", &UIDropdown::toggleDropDown);
}

void UIDropdown::created() {
    if (!content) content = Element::on(node());
    if (!viewport) viewport = content->parent();
}

// For a window 300 high the list waits at 300, above it, or at -300, below it. The open place is
// 0.
Vec2 UIDropdown::closedPlace() const { return {0, reverseAnimation ? -viewport->height() : viewport->height()}; }

void UIDropdown::update() {
    // The flag gathers changes, so several entries added in one frame cost one layout.
    if (std::exchange(_listDirty, false) && viewport && content) updateViewport();
}

void UIDropdown::updateViewport() {
    content->layOutNow();
    // The window takes its new height first, because closedPlace() is worked out from it.
    viewport->setSizeAlong(Element::Y, content->height() + viewportPadding);
    if (!_isOpened && !slide.isActive())
        content->setAnchoredPosition(closedPlace());  // a longer list needs a place further away to hide
}

void UIDropdown::toggleDropDown() {
    // Settles a pending change now, so that the slide aims at a closed place that fits the present
    // list.
    if (std::exchange(_listDirty, false)) updateViewport();
    _isOpened = !_isOpened;
    slide.kill();
    slide = tween(this, content->anchoredPosition(), _isOpened ? Vec2(0) : closedPlace(),
                  world().part<MotionSetting>().ofMove(Seconds(animationLength)),
                  [this](Vec2 at) {
                      if (content) content->setAnchoredPosition(at);
                  })
                .onRealTime();
    // Set silently, so that the trigger does not report a change that came from here.
    if (trigger) trigger->setOnSilently(_isOpened);
    onDropDownToggled(_isOpened);
}

Node& UIDropdown::addSceneNode() {
    Node& entry = listItem.instantiate(&node());
    UIUtil::resetTransform(entry);
    _listDirty = true;
    return entry;
}

void UIDropdown::removeSceneNode(Node& entry) {
    entry.destroy();
    _listDirty = true;
}

}
