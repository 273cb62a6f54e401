#pragma once
#include "ui/widgets/tweens/QorDoTween.h"

namespace Game {

// All values that place a rectangle by its anchors.
struct RectPose {
    Vec2 anchoredPosition{0}, pivot{0.5f}, anchorMax{0.5f}, anchorMin{0.5f}, offsetMax{0}, offsetMin{0}, sizeDelta{0};
    static RectPose of(const Element& element);
    void applyTo(Element& element) const;  // the size is written last, so it overrides the rest
};

// Moves and reshapes a whole rectangle, such as a panel that slides in from an edge. To keep a value still, give it the
// same value at both ends.
class QorDoRectTransform : public QorDoTween {
public:
    // Two bases, so that a blueprint can write the values directly: `startPivot=0,1 endPivot=0.5,1`.
    struct Start : RectPose {};
    struct End : RectPose {};
    struct OnParameters : QorTweenWay, Start, End {
        bool useStartValues = true;
        OnParameters() { duration = 1, easeMethod = Ease::outQuint; }
        static void describe(Fields<OnParameters>& f);
    } onParameters;
    struct OffParameters : QorTweenWay, End {
        OffParameters() { duration = 0.5f, easeMethod = Ease::inQuint; }
        static void describe(Fields<OffParameters>& f);
    } offParameters;
    Ref<Element> targetRectTransform;
    static void describe(Fields<QorDoRectTransform>& f);

protected:
    void findTarget() override;
    const Node* target() const override { return targetRectTransform ? &targetRectTransform->node() : nullptr; }
    void jumpTo(State state) override;
    void animateTo(State state) override;
    Motion motion() const override { return Motion::appears; }
};

}
