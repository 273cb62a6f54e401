/*
 * Fits the interface to screens of unusual shape. ScaleToFitAspect first brings the whole canvas
 * within its limits and keeps the resulting scale and free space. OffsetAspectScale and
 * StretchAspectOffset read these through UIManager's scaledCanvas and correct single elements
 * once, so the canvas has to start before them. ScaleToMaintainAspect works apart from this and
 * compares an element with its own layout preferences at every update.
 */
#include "ui/views/AspectScaling.h"

#include "engine/interface/Canvas.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {
const ComponentClass<ScaleToFitAspect> scaleToFitAspectClass("ScaleToFitAspect");
const ComponentClass<OffsetAspectScale> offsetAspectScaleClass("OffsetAspectScale");
const ComponentClass<StretchAspectOffset> stretchAspectOffsetClass("StretchAspectOffset");
const ComponentClass<ScaleToMaintainAspect> scaleToMaintainAspectClass("ScaleToMaintainAspect");

const ScaleToFitAspect* fittedCanvas() {
    UIManager* manager = UIManager::instance();
    return manager ? manager->scaledCanvas.get() : nullptr;
}
float canvasScale() {
    const ScaleToFitAspect* canvas = fittedCanvas();
    return canvas ? canvas->getScale().y : 1;
}
}

void ScaleToFitAspect::started() {
    Element& rectangle = Element::on(node());
    // Without this the rectangle may still have no size, and started does not try again.
    if (Canvas* canvas = rectangle.canvas()) canvas->layOutNow();
    float width = rectangle.width(), height = rectangle.height();
    if (width <= 0 || height <= 0) return;
    float aspect = width / height;
    if (aspect < minAspect) {
        // A screen of 450 by 1000 with minAspect 0.5625 gets the width 562.5 and the scale 0.8,
        // which shows as 450. The height then covers 800, so sizeDiff is 200.
        rectangle.setSizeAlong(Element::X, height * minAspect);
        float shrunk = width / (height * minAspect);
        scale = {shrunk, shrunk, 1};
        sizeDiff = height - height * shrunk;
    } else if (aspect > maxAspect) {
        // Here sizeDiff is free width and the scale stays 1: 1000 by 1000 with maxAspect 0.75
        // becomes 750 wide and leaves 250.
        rectangle.setSizeAlong(Element::X, height * maxAspect);
        sizeDiff = width - height * maxAspect;
    } else {
        return;
    }
    node().setLocalScale(scale);
}

void OffsetAspectScale::started() { scaleOffset = reApplyScale ? canvasScale() : 1 / canvasScale(); }

void OffsetAspectScale::update() {
    // A filled originalSize also marks the work as done; until the element has a size, each update
    // tries again.
    if (originalSize || !UIManager::instance()) return;
    Element& rectangle = Element::on(node());
    if (rectangle.width() <= 0 && rectangle.height() <= 0) return;
    originalSize = rectangle.extent();
    Element::Axis side = axis == ScaleAxis::horizontal ? Element::X : Element::Y;
    Node* above = node().parent();
    auto* parentLayout = above ? above->get<LayoutElement>() : nullptr;
    if (parentLayout && !parentLayout->ignoresLayout()) {
        float preferred = side == Element::X ? parentLayout->preferredWidth : parentLayout->preferredHeight;
        if (preferred > 0) rectangle.setSizeAlong(side, preferred * scaleOffset);
    } else if (scaleOffset != 1) {
        rectangle.setSizeAlong(side, (*originalSize)[side] * scaleOffset);
    } else if (const ScaleToFitAspect* canvas = fittedCanvas();
               canvas && canvas->getSizeDiff() > 0 && side == Element::X) {
        rectangle.setSizeAlong(side, originalSize->x + canvas->getSizeDiff());
    }
}

void StretchAspectOffset::started() { scaleOffset = 1 / canvasScale(); }

void StretchAspectOffset::update() {
    const ScaleToFitAspect* canvas = fittedCanvas();
    if (scaleOffset <= 1 || originalSize || !canvas) return;
    Element& rectangle = Element::on(node());
    if (rectangle.width() <= 0 && rectangle.height() <= 0) return;
    originalSize = rectangle.extent();
    // The added height is in shrunken units: with the scale 0.8 and 200 free, 200 * 0.5 * 1.25
    // adds 125, which shows as 100.
    rectangle.setSizeAlong(Element::Y, originalSize->y + canvas->getSizeDiff() * 0.5f * scaleOffset);
}

void ScaleToMaintainAspect::describe(Fields<ScaleToMaintainAspect>& f) {
    f.optional("aspectMode", &ScaleToMaintainAspect::aspectMode);
    f.optional("clampScale", &ScaleToMaintainAspect::clampScale);
    f.optional("minScale", &ScaleToMaintainAspect::minScale);
    f.optional("maxScale", &ScaleToMaintainAspect::maxScale);
    f.optional("setPrefferedSize", &ScaleToMaintainAspect::setPrefferedSize);
}

float ScaleToMaintainAspect::clampIfNecessary(float value) const {
    // std::clamp is undefined when the lower limit exceeds the upper one, so a maxScale below
    // minScale counts as minScale.
    return clampScale ? std::clamp(value, minScale, std::max(minScale, maxScale)) : std::max(value, 0.0f);
}

void ScaleToMaintainAspect::started() {
    layoutElement = node().get<LayoutElement>();
    if (layoutElement) originalPreferredSize = {layoutElement->preferredWidth, layoutElement->preferredHeight};
}

void ScaleToMaintainAspect::update() {
    float scale = 1;
    Element& rectangle = Element::on(node());
    if (layoutElement && aspectMode == ScaleAspectMode::heightControlsWidth && layoutElement->preferredHeight > 0) {
        // This mode writes only the preferred width, so its result never changes the divisor. A
        // preferred 200 by 100 that gets the height 50 yields the scale 0.5 and the width 100.
        scale = clampIfNecessary(rectangle.height() / layoutElement->preferredHeight);
        float width = scale * originalPreferredSize.x;
        if (setPrefferedSize && layoutElement->preferredWidth != width) layoutElement->setPreferredWidth(width);
    } else if (layoutElement && aspectMode == ScaleAspectMode::widthControlsHeight &&
               layoutElement->preferredWidth > 0) {
        scale = clampIfNecessary(rectangle.width() / layoutElement->preferredWidth);
        float height = scale * originalPreferredSize.y;
        if (setPrefferedSize && layoutElement->preferredHeight != height) layoutElement->setPreferredHeight(height);
    }
    if (node().localScale() != Vec3(scale)) node().setLocalScale(Vec3(scale));
}

}
