/*
 * Fits elements to others on each update: one component lays four panels and a center around a
 * target, the other scales its element to its parent's width. Both measure afresh each time, so
 * they follow changes of size or position, and both do nothing until the elements they measure
 * exist.
 */
#include "ui/widgets/SpotlightController.h"

#include "engine/interface/Canvas.h"

namespace Game {

const ComponentClass<SpotlightController> spotlightControllerClass("SpotlightController");
const ComponentClass<ScaleToFitParent> scaleToFitParentClass("ScaleToFitParent");
constexpr float sameScale = 1e-5f;

void SpotlightController::describe(Fields<SpotlightController>& f) {
    f.optional("padding", &SpotlightController::padding);
    f("center", &SpotlightController::center);
    f("top", &SpotlightController::top);
    f("right", &SpotlightController::right);
    f("bottom", &SpotlightController::bottom);
    f("left", &SpotlightController::left);
}
void ScaleToFitParent::describe(Fields<ScaleToFitParent>& f) {
    f.optional("padding", &ScaleToFitParent::padding);
    f.optional("minScale", &ScaleToFitParent::minScale);
    f.optional("maxScale", &ScaleToFitParent::maxScale);
    f.optional("minWidth", &ScaleToFitParent::minWidth);
}

// The upper and lower panels reach across the whole screen; those at the sides are as high as the hole. They meet
// between two pixels: in the middle of one each would cover half of it, and light would come through.
void SpotlightController::update() {
    Element* screen = Element::of(node());
    const Canvas* canvas = screen ? screen->canvas() : nullptr;
    if (!canvas || !spotlightRect) return;
    const float pixels = canvas->pixelsPerUnit() * glm::length(Vec3(node().worldMatrix()[0]));  // in one of its units
    // Rounds to whole pixels, then goes back to units: at 2 pixels per unit, 10.3 units are 20.6
    // pixels, rounded to 21, which gives 10.5.
    const auto inPixels = [pixels](float units) { return std::round(units * pixels) / pixels; };
    Rect whole = screen->rect(), lit = spotlightRect->rect();
    // The target's rect is relative to its own node, so the node's place in this element's space
    // is added. fromTop counts downwards from the upper edge.
    Vec2 at(node().toLocal(spotlightRect->node().position()));
    const float fromLeft = inPixels(at.x + lit.min.x - padding.left - whole.min.x),
                fromTop = inPixels(whole.max.y - (at.y + lit.max.y) - padding.top);
    const float width = inPixels(lit.width() + padding.left + padding.right),
                height = inPixels(lit.height() + padding.top + padding.bottom);
    using enum Element::Edge;
    center->setInset(Left, fromLeft, width);
    center->setInset(Top, fromTop, height);
    // The panels take what the rounded hole leaves: in a width of 1000, a hole of 200 that starts
    // at 300 leaves 500 on the right. A hole that reaches past an edge would give a negative size,
    // hence the 0.
    top->setInset(Top, 0, std::max(0.0f, fromTop));
    bottom->setInset(Bottom, 0, std::max(0.0f, whole.height() - fromTop - height));
    left->setInset(Left, 0, std::max(0.0f, fromLeft));
    right->setInset(Right, 0, std::max(0.0f, whole.width() - fromLeft - width));
    for (Element* beside : {left.get(), right.get()}) beside->setInset(Top, fromTop, height);
}

void ScaleToFitParent::update() {
    Element *own = Element::of(node()), *parent = own ? own->parent() : nullptr;
    if (!parent) return;
    // Widening comes first, since the scale is worked out from the resulting width.
    if (own->width() < minWidth) own->setSizeAlong(Element::X, minWidth);
    // A parent of 1000 and an element of 1244 with a padding of 6 give 0.8; a height of 500 then
    // makes sizeDiff 100. minScale must not exceed maxScale.
    float fitting = std::clamp(parent->width() / (own->width() + padding), minScale, maxScale);
    scale = {fitting, fitting, 1};
    if (glm::length(node().localScale() - scale) >= sameScale) node().setLocalScale(scale);
    sizeDiff = own->height() * (1 - fitting);
}

}
