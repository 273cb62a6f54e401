/*
 * Opens or closes a row with each toggle, moving the mask, the layout height and the arrow over
 * the same duration. Every toggle sets new targets and replaces the running tweens. started() has
 * to come first, as it notes the arrow's rest rotation and looks for the list.
 */
#include "ui/repertoire/ExpandableItem.h"

#include "engine/math/Palette.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<ExpandableItem> expandableItemClass("ExpandableItem");
constexpr Color openColor = Palette::turf, closedColor = Palette::moss;
}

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
    if (!keepInView && node().parent()) keepInView = node().parent()->findAbove<KeepInView>();
    if (arrow) arrowRest = arrow->node().localRotation();
}

// The height of what lies above the mask, such as the row's head. It stays visible.
float ExpandableItem::heightAboveMask() const {
    // Goes through world space to bring the mask's upper edge into the row's own space. A row edge
    // at 50 and a mask edge at 10 give 40.
    float top = node().toLocal(contentMask->node().toWorld(Vec3(0, contentMask->rect().max.y, 0))).y;
    return Element::of(node())->rect().max.y - top;
}

void ExpandableItem::toggle() {
    // The content's size is read below and has to be up to date by then.
    contentMask->layOutNow();
    const Seconds duration = world().part<MotionSetting>().ofMove(Seconds(animationLength));
    expanded = !expanded;
    Vec2 to = expanded ? content->sizeDelta() : Vec2(0);  // so that a mask as wide as its row stays as wide
    float height = to.y + heightAboveMask();
    // The new tweens start from the present size and rotation, so a toggle halfway turns back
    // without a jump.
    for (Tween* each : {&opening, &growing, &turning}) each->kill();
    opening = tween(this, contentMask->sizeDelta(), to, duration, [this](Vec2 size) {
                  if (contentMask) contentMask->setSizeDelta(size);
              }).onRealTime();
    if (layoutElement) growing = layoutElement->growTo(height, duration);
    if (arrow) {
        // Built on the rest rotation, not the present one, so interrupted turns do not add up.
        Quat turned = expanded ? arrowRest * eulerRotation({180, 0, 0}) : arrowRest;
        turning = tween(this, arrow->node().localRotation(), turned, duration, [this](Quat turn) {
                      if (arrow) arrow->node().setLocalRotation(turn);
                  }).onRealTime();
        arrow->setColor(expanded ? openColor : closedColor);
    }
    if (!keepInView) return;
    if (expanded)
        keepInView->goToItem(*Element::of(node()), height);
    else
        keepInView->cancel();
}

}
