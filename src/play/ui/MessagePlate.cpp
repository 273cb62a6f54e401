/*
 * Drives a label and its plate as one: ground() picks the plate or null, and the other methods act
 * on it or fall back to the label. fadeTo() and scaleTo() write through the setters, so the rules
 * for a missing label and reduced motion hold during an animation too. The tweens carry copies of
 * the plate and don't depend on the object they were asked from.
 */
#include "play/ui/MessagePlate.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "ui/views/UIView.h"

namespace Game {

// A parent with a UIView is a whole view, not a plate; fading its group would take everything in
// it along.
CanvasGroup* MessagePlate::ground() const {
    Node* around = label->node().parent();
    return around && !around->get<UIView>() ? around->get<CanvasGroup>() : nullptr;
}

Node& MessagePlate::node() const { return ground() ? ground()->node() : label->node(); }

void MessagePlate::setActive(bool isActive) const {
    if (label) node().setActive(isActive);
}

void MessagePlate::setText(const std::string& text) const {
    if (!label) return;
    label->setText(text);
    node().setActive(!text.empty());
}

float MessagePlate::alpha() const { return ground() ? ground()->alpha() : label->alpha(); }

void MessagePlate::setAlpha(float alpha) const {
    if (!label) return;
    if (auto* group = ground())
        group->setAlpha(alpha);
    else
        label->setAlpha(alpha);
}

void MessagePlate::setScale(float scale) const {
    if (!label) return;
    node().setLocalScale(Vec3(label->world().part<MotionSetting>().isReduced() ? 1 : scale));
}

Tween MessagePlate::fadeTo(Object* owner, float alpha, Seconds duration) const {
    auto now = [plate = *this] { return plate ? plate.alpha() : 0; };
    return tween(owner, now, alpha, duration, [plate = *this](float value) { plate.setAlpha(value); });
}

Tween MessagePlate::scaleTo(Object* owner, float scale, Seconds duration) const {
    auto now = [plate = *this] { return plate ? plate.node().localScale().x : 1; };
    return tween(owner, now, scale, duration, [plate = *this](float value) { plate.setScale(value); })
        .ease(Ease::outCubic);
}

// Needs a label, unlike the setters. The start is set at once, so the plate isn't seen at its own
// place before the tween runs: 40 puts it at -40, and it climbs to 0.
Tween MessagePlate::riseFrom(Object* owner, float below, Seconds duration) const {
    const bool isStill = label->world().part<MotionSetting>().isReduced();
    auto place = [plate = *this](float y) {
        if (plate) Element::on(plate.node()).setNudge({0, y});
    };
    place(isStill ? 0 : -below);
    return tween(owner, isStill ? 0 : -below, 0.0f, duration, place).ease(Ease::outCubic);
}

}
