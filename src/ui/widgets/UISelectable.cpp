/*
 * Fades a tab's selected look in or out and recolours its texts. `created` finds what can be faded
 * and hides it. After that, a change of the selection or of a colour goes through `refresh`, which
 * brings the look in line with `_isSelected`. The bounce lives in `sequence`, which is ended
 * before a new one begins and when the component is destroyed.
 */
#include "ui/widgets/UISelectable.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<UISelectable> uiSelectableClass("UISelectable");
constexpr float bounceScale = 0.95f;
}

void UISelectable::describe(Fields<UISelectable>& f) {
    f.optional("defaultGroup", &UISelectable::defaultGroup);
    f.optional("selectedGroup", &UISelectable::selectedGroup);
    f.optional("text", &UISelectable::text);
    f.optional("selectedGroupFadeLength", &UISelectable::selectedGroupFadeLength);
    f.optional("doScale", &UISelectable::doScale);
    f.optional("defaultColor", &UISelectable::defaultColor);
    f.optional("selectedColor", &UISelectable::selectedColor);
    f.optional("defaultTextShadowColor", &UISelectable::defaultTextShadowColor);
    f.optional("selectedTextShadowColor", &UISelectable::selectedTextShadowColor);
}

void UISelectable::created() {
    _isSelected = false;
    if (selectedGroup) {
        selectedGroupCanvas = selectedGroup->get<CanvasGroup>();
        // A CanvasGroup goes first, and a Graphic is looked up only without one. So at most one of
        // the two refs is set, and only the Graphic can bounce.
        if (selectedGroupCanvas)
            selectedGroupCanvas->setAlpha(0);
        else if ((selectedGroupGraphic = selectedGroup->get<Graphic>()))
            selectedGroupGraphic->setAlpha(0);
    }
    refresh();
}

void UISelectable::setSelected(bool isSelected) {
    // `exchange` hands back the old value, so selecting a tab that is already selected starts no
    // second fade or bounce.
    if (std::exchange(_isSelected, isSelected) != isSelected) refresh();
}

// The member is already empty when the old sequence is killed, so `refresh` can add its steps to a
// new one.
void UISelectable::cleanup() { std::exchange(sequence, {}).kill(); }

void UISelectable::refresh() {
    // Before the node is awake, the setters only store their values.
    if (!isAttached() || !node().isAwake()) return;
    float alpha = _isSelected ? 1 : 0;
    if (selectedGroupCanvas) {
        selectedGroupCanvas->fadeTo(alpha, Seconds(selectedGroupFadeLength));
    } else if (selectedGroupGraphic) {
        selectedGroupGraphic->fadeTo(alpha, Seconds(selectedGroupFadeLength));
        cleanup();
        if (doScale && !world().part<MotionSetting>().isReduced()) {
            auto scale = [node = &selectedGroupGraphic->node()](float value) { node->setLocalScale(Vec3(value)); };
            Graphic* owner = selectedGroupGraphic.get();
            // Shrinks from the present scale, which need not be 1 if another bounce was cut off,
            // to 0.95 in 0.2 s, then grows to 1 in 0.1 s.
            sequence.then(
                tween(owner, owner->node().localScale().x, bounceScale, 0.2s, scale).ease(Ease::outCubic).onRealTime());
            sequence.then(tween(owner, bounceScale, 1.0f, 0.1s, scale).ease(Ease::inCubic).onRealTime());
        }
    }
    if (selectedGroup)
        if (auto* label = selectedGroup->findBelow<Label>(Inactive::Include)) colorize(*label);
    if (text) colorize(*text);
}

void UISelectable::colorize(Label& label) const {
    if (auto color = _isSelected ? selectedColor : defaultColor) label.setColor(*color);
    auto shadow = _isSelected ? selectedTextShadowColor : defaultTextShadowColor;
    // A shadow with alpha 0 counts as no shadow, and a given colour does not make it appear.
    if (!shadow || label.shadowColor.a == 0) return;
    label.shadowColor = *shadow;
    label.changed();
}

}
