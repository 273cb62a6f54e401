#pragma once
#include "engine/interface/Element.h"
#include "engine/tween/Tween.h"

namespace engine {

// Opacity and touches of an element and all inside it.
class CanvasGroup : public Component {
public:
    float alpha() const { return opacity; }
    void setAlpha(float alpha);
    Tween fadeTo(float alpha, Seconds duration, Ease ease = Ease::outCubic);  // on real time; ends the fade before

    bool interactable = true;    // false: buttons and fields inside do nothing
    bool blocksRaycasts = true;  // false: touches go through to what lies behind
    bool ignoresParentGroups = false;

    static void describe(Fields<CanvasGroup>& f);
    ~CanvasGroup() override;
    void created() override { Element::on(node()).opacity = this; }
    void enabled() override;
    void disabled() override { enabled(); }

private:
    float opacity = 1;
    Tween fade;
};

// Shows what is inside only within its element's rectangle, with round corners if wanted. It does not turn with it.
class Mask final : public Component {
public:
    float corners() const { return radius; }
    void setCorners(float corners);
    Edges margin;  // of the window within the element; below 0 it reaches out

    // Everything inside fades out over `length` units, but only as much as there is more below and above.
    struct Fade {
        float length = 0, below = 0, above = 0;
        friend bool operator==(const Fade&, const Fade&) = default;
    };
    const Fade& fade() const { return ends; }
    void setFade(const Fade& fade);

    static void describe(Fields<Mask>& f);
    ~Mask() override;
    void created() override { Element::on(node()).mask = this; }
    void enabled() override;
    void disabled() override { enabled(); }
    void fieldsChanged() override { enabled(); }

private:
    float radius = 0;
    Fade ends;
};

}
