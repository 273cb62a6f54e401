#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

// A line of text and the plate behind it, which appear and disappear together. The plate is the element right around
// the label, if that has a CanvasGroup; otherwise there is only the label.
class MessagePlate {
public:
    MessagePlate() = default;
    MessagePlate(Ref<Label> label) : label(std::move(label)) {}
    explicit operator bool() const { return bool(label); }

    Node& node() const;
    void setActive(bool isActive) const;
    void setText(const std::string& text) const;  // switched off if the text is empty
    void setAlpha(float alpha) const;
    void setScale(float scale) const;

    // These run on game time by themselves. Put them into a sequence of the interface, which runs on real time.
    Tween fadeTo(Object* owner, float alpha, Seconds duration) const;
    Tween scaleTo(Object* owner, float scale, Seconds duration) const;
    Tween riseFrom(Object* owner, float below, Seconds duration) const;  // units; it ends at its own place

    Ref<Label> label;

private:
    CanvasGroup* ground() const;
    float alpha() const;
};

}
