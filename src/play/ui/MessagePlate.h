#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// A line of text and the ground that it stands on, which come and go together. The ground is the element right around
// the label when that has a CanvasGroup; a label without one stands for itself.
class MessagePlate {
public:
    MessagePlate() = default;
    MessagePlate(Ref<Label> label) : label(std::move(label)) {}
    explicit operator bool() const { return bool(label); }

    Node& node() const;
    void setActive(bool isActive) const;
    void setText(const std::string& text) const;  // switched off without one
    void setAlpha(float alpha) const;
    void setScale(float scale) const;

    // On game time; put them into a sequence of the interface.
    Tween fadeTo(Object* owner, float alpha, Seconds duration) const;
    Tween scaleTo(Object* owner, float scale, Seconds duration) const;
    Tween riseFrom(Object* owner, float below, Seconds duration) const;  // units; to its place

    Ref<Label> label;

private:
    CanvasGroup* ground() const;
    float alpha() const;
};

}
