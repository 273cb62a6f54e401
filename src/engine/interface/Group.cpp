/*
 * Lets a component on an element set the opacity of what is inside or cut it to a window. Both
 * kinds put a pointer to themselves into the element when created and take it out when destroyed,
 * and they reach the canvas through that element. Opacity and the fading ends are reported as a
 * moved element; switching on or off and new corners as a changed structure.
 */
#include "engine/interface/Group.h"

#include "engine/interface/Canvas.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace engine {

namespace {
const ComponentClass<CanvasGroup> canvasGroupClass("CanvasGroup");
const ComponentClass<Mask> maskClass("Mask");

void structureChanged(const Component& component) {
    // Without a node, an element or a canvas there is nobody to tell, and the call does nothing.
    Element* element = component.isAttached() ? Element::of(component.node()) : nullptr;
    if (Canvas* canvas = element ? element->canvas() : nullptr) canvas->structureChanged();
}
}

void CanvasGroup::describe(Fields<CanvasGroup>& f) {
    f.property("alpha", &CanvasGroup::alpha, &CanvasGroup::setAlpha);
    f.optional("interactable", &CanvasGroup::interactable);
    f.optional("blocksRaycasts", &CanvasGroup::blocksRaycasts);
    f.optional("ignoresParentGroups", &CanvasGroup::ignoresParentGroups);
}

CanvasGroup::~CanvasGroup() {
    Element* element = isAttached() ? Element::of(node()) : nullptr;
    // A later group on the same element may have taken the place, and its pointer must stay.
    if (element && element->opacity == this) element->opacity = nullptr;
}
Mask::~Mask() {
    Element* element = isAttached() ? Element::of(node()) : nullptr;
    if (element && element->mask == this) element->mask = nullptr;
}

void CanvasGroup::enabled() { structureChanged(*this); }

void CanvasGroup::setAlpha(float alpha) {
    if (opacity == alpha) return;
    opacity = alpha;
    Element* element = isAttached() ? Element::of(node()) : nullptr;
    if (Canvas* canvas = element ? element->canvas() : nullptr) canvas->elementMoved(*element);
}

Tween CanvasGroup::fadeTo(float alpha, Seconds duration, Ease ease) {
    fade.kill();
    duration = node().world().part<MotionSetting>().ofFade(duration);
    return fade =
               tween(this, opacity, alpha, duration, [this](float value) { setAlpha(value); }).ease(ease).onRealTime();
}

void Mask::describe(Fields<Mask>& f) {
    f.property("corners", &Mask::corners, &Mask::setCorners);
    f.optional("margin", &Mask::margin);
}
void Mask::enabled() { structureChanged(*this); }
void Mask::setFade(const Fade& fade) {
    // The new ends are stored in any case; the canvas hears of them only if they differ.
    if (std::exchange(ends, fade) == fade) return;
    Element* element = isAttached() ? Element::of(node()) : nullptr;
    if (Canvas* canvas = element ? element->canvas() : nullptr) canvas->elementMoved(*element);
}
void Mask::setCorners(float corners) {
    radius = corners;
    structureChanged(*this);
}

}
