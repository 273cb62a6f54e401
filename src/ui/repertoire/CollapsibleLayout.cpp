/*
 * Folds a block by animating the preferred height of its LayoutElement between 0 and openHeight.
 * created() provides that element and connects the button, so handleToggle() may only be called
 * after it.
 */
#include "ui/repertoire/CollapsibleLayout.h"

#include "engine/interface/Label.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<CollapsibleLayout> collapsibleLayoutClass("CollapsibleLayout");
constexpr Seconds foldTime = 0.2s;
}

void CollapsibleLayout::describe(Fields<CollapsibleLayout>& f) {
    f.property("fullHeight", &CollapsibleLayout::fullHeight, &CollapsibleLayout::setFullHeight);
    f.optional("toggleButton", &CollapsibleLayout::toggle);
    f.method("handleToggle", &CollapsibleLayout::handleToggle);
}

void CollapsibleLayout::created() {
    layoutElement = node().getOrAdd<LayoutElement>();
    // A height set before created() could only be stored, and is applied now.
    if (openHeight > 0) layoutElement->setPreferredHeight(openHeight);
    setToggleButton(toggle.get());
}

void CollapsibleLayout::setFullHeight(float height) {
    openHeight = height;
    if (layoutElement) layoutElement->setPreferredHeight(height);
}

void CollapsibleLayout::setToggleButton(Button* button) {
    // Setting the same button again must not leave it subscribed twice.
    if (toggle) toggle->onClick.unsubscribe(this);
    toggle = button;
    if (toggle) toggle->onClick.subscribe(this, [this] { handleToggle(); });
    showArrow();
}

void CollapsibleLayout::handleToggle() {
    collapsed = !collapsed;
    // A press during a fold stops the running tween, or both would drive the height.
    folding.kill();
    folding = layoutElement->growTo(collapsed ? 0 : openHeight, world().part<MotionSetting>().ofMove(foldTime))
                  .ease(Ease::outCubic);
    showArrow();
}

void CollapsibleLayout::showArrow() {
    if (!toggle) return;
    // Only the first label found below the button's children is set.
    for (Node* child : toggle->node().children())
        if (auto* label = child->findBelow<Label>(Inactive::Include)) return label->setText(collapsed ? "↓" : "↑");
}

}
