/*
 * Defines which property each kind of tween changes and how its value travels between two ends. A
 * names structure supplies the value type, the defaults and the blueprint keys; QorOnParameters
 * and QorOffParameters turn it into settings, and QorDoValue builds the animation on them, so that
 * a kind adds its target and the reading and writing of its value. animateTo() passes two
 * functions to animate(), and the progress comes back through show(). The layout element and the
 * expanding panel do not fit one pair of values and derive from QorDoTween directly.
 */
#pragma once
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"
#include "ui/widgets/tweens/QorDoTween.h"

// The kinds of tweens that a blueprint can put on a piece of interface:
//     + QorDoScale
//       onParameters  duration=0.5 startScale=0.6,0.6,1 easeMethod=outBack
//       offParameters  duration=0.15 endScale=0.9,0.9,1
namespace Game {

// The settings for showing and for hiding. `Names` gives the names of the two ends and all default values.
template <class Names>
struct QorOnParameters : QorTweenWay {
    bool useStartValues = true;  // starts at the start value, whatever the current value is
    // The names structure gives the defaults: QorDoScale grows from 0 to 1 unless a blueprint says
    // otherwise.
    typename Names::Value start = Names::hidden(), end = Names::shown();
    QorOnParameters() { duration = Names::showTime, easeMethod = Names::showEase; }
    static void describe(auto& f) {
        f("useStartValues", &QorOnParameters::useStartValues);
        f("startDelay", &QorOnParameters::startDelay);
        f("duration", &QorOnParameters::duration);
        f(Names::start, &QorOnParameters::start);
        f(Names::end, &QorOnParameters::end);
        f("easeMethod", &QorOnParameters::easeMethod);
        f("easeCurve", &QorOnParameters::easeCurve);
    }
};
template <class Names>
struct QorOffParameters : QorTweenWay {
    // There is no start value: hiding sets off from the value the piece has, unless the kind sets
    // another first, as QorDoScale does.
    typename Names::Value end = Names::hidden();
    QorOffParameters() { duration = 0.5f, easeMethod = Names::hideEase; }
    static void describe(auto& f) {
        f("startDelay", &QorOffParameters::startDelay);
        f("duration", &QorOffParameters::duration);
        // The same key as the end of showing, for the opposite end: endScale in offParameters is
        // the hidden size.
        f(Names::end, &QorOffParameters::end);
        f("easeMethod", &QorOffParameters::easeMethod);
        f("easeCurve", &QorOffParameters::easeCurve);
    }
};

// A tween of one value.
template <class Names>
class QorDoValue : public QorDoTween {
public:
    using Value = typename Names::Value;
    QorOnParameters<Names> onParameters;
    QorOffParameters<Names> offParameters;

protected:
    // These may take the target for granted when jumpTo() and animateTo() begin, as QorDoTween
    // asks takesPart() before it calls them.
    virtual Value value() const = 0;
    virtual void setValue(const Value& value) = 0;
    // A kind that must not mix its values number by number overrides this. The share may pass 1
    // with an ease such as outBack: from 0.6 to 1, a share of 1.1 gives 1.04.
    virtual void show(const Value& from, const Value& to, float share) { setValue(mix(from, to, share)); }

    // Off is the start of showing and not the end of hiding. With startScale 0.6 and a hiding
    // endScale of 0.9, SetOff() gives 0.6 and TweenOff() ends at 0.9.
    void jumpTo(State state) override { setValue(state == State::On ? onParameters.end : onParameters.start); }
    void animateTo(State state) override {
        // Happens at once, so the piece stands at its start value while the delay runs. With
        // useStartValues off, showing continues from the current value.
        if (state == State::On && onParameters.useStartValues) jumpTo(State::Off);
        const Value to = state == State::On ? onParameters.end : offParameters.end;
        // Filled again after the delay, so a change made meanwhile counts. Both functions hold the
        // pointer, which keeps the value alive after this method returns.
        auto from = std::make_shared<Value>(value());
        // The cast gives both branches the type QorTweenWay; neither settings type converts to the
        // other, so the choice would not compile without it.
        const QorTweenWay& way = state == State::On ? static_cast<QorTweenWay&>(onParameters) : offParameters;
        animate(
            state, way, [this, from] { *from = value(); }, [this, from, to](float share) { show(*from, to, share); });
    }
    template <class T>
    static void describeParameters(Fields<T>& f, std::string_view on = "onParameters",
                                   std::string_view off = "offParameters") {
        f.template inherit<QorDoTween>();
        f.optional(on, &QorDoValue::onParameters);
        f.optional(off, &QorDoValue::offParameters);
    }
};

// The usual default values.
template <class V>
struct QorUsualNames {
    using Value = V;
    // A derived set of names replaces a default by declaring the same name again. It must add
    // start and end, the blueprint keys, which have no default.
    static constexpr float showTime = 1;
    static constexpr Ease showEase = Ease::outQuint, hideEase = Ease::inQuint;
    static Value hidden() { return Value(0); }
    static Value shown() { return Value(0); }
};

// A tween that changes a node: its own one when none is named.
template <class Names>
class QorDoNodeValue : public QorDoValue<Names> {
public:
    Ref<Node> targetTransform;

protected:
    void findTarget() override {
        // A node named by the blueprint is kept. The this-> is needed because the base class
        // depends on Names.
        if (!targetTransform) targetTransform = this->node();
    }
    const Node* target() const override { return targetTransform.get(); }
};

struct QorAlphaNames : QorUsualNames<float> {
    static constexpr std::string_view start = "startAlpha", end = "endAlpha";
    static constexpr Ease showEase = Ease::linear, hideEase = Ease::linear;
    static Value shown() { return 1; }
};
// Fades a canvas group or a single graphic. It always begins at its start value. When hidden, it has the end value of
// hiding.
class QorDoFade : public QorDoValue<QorAlphaNames> {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<Graphic> targetGraphic;
    static void describe(Fields<QorDoFade>& f);

protected:
    void findTarget() override;
    const Node* target() const override;
    float value() const override { return canvasGroup ? canvasGroup->alpha() : targetGraphic->alpha(); }
    void setValue(const float& alpha) override;
    // Differs from QorDoValue, so that SetOff() and a finished TweenOff() leave the same alpha. In
    // return, animateTo() has to set the start value of showing itself.
    void jumpTo(State state) override { setValue(state == State::On ? onParameters.end : offParameters.end); }
    void animateTo(State state) override;
    // Makes animate() leave the tween as it is when motion is reduced; the colour tweens do the
    // same.
    Motion motion() const override { return Motion::fades; }
};

struct QorColorNames : QorUsualNames<Color> {
    static constexpr std::string_view start = "startColor", end = "endColor";
    static Value hidden() { return {1, 1, 1, 1}; }
    static Value shown() { return {1, 1, 1, 1}; }
};
class QorDoImageColor : public QorDoValue<QorColorNames> {
public:
    Ref<Graphic> targetImage;
    static void describe(Fields<QorDoImageColor>& f);

protected:
    void findTarget() override;
    const Node* target() const override { return targetImage ? &targetImage->node() : nullptr; }
    Color value() const override { return targetImage->color(); }
    void setValue(const Color& color) override { targetImage->setColor(color); }
    Motion motion() const override { return Motion::fades; }
};
class QorDoTypesetColor : public QorDoValue<QorColorNames> {
public:
    Ref<Label> targetTypeset;
    static void describe(Fields<QorDoTypesetColor>& f);

protected:
    void findTarget() override;
    const Node* target() const override { return targetTypeset ? &targetTypeset->node() : nullptr; }
    Color value() const override { return targetTypeset->color(); }
    void setValue(const Color& color) override { targetTypeset->setColor(color); }
    Motion motion() const override { return Motion::fades; }
};

// Animates the least size that an element asks of its layout.
class QorDoLayoutElement : public QorDoTween {
public:
    // Holds the sizes of both ends: initial is hidden, toggled is shown.
    struct OnParameters : QorTweenWay {
        bool useStartValues = true;
        float initialMinHeight = 0, initialMinWidth = 0, toggledMinHeight = 0, toggledMinWidth = 0;
        OnParameters() { duration = 0.5f, easeMethod = Ease::outQuint; }
        static void describe(Fields<OnParameters>& f);
    } onParameters;
    struct OffParameters : QorTweenWay {
        OffParameters() { duration = 0.5f, easeMethod = Ease::outQuint; }
        static void describe(Fields<OffParameters>& f);
    } offParameters;
    Ref<LayoutElement> layoutElement;
    static void describe(Fields<QorDoLayoutElement>& f);

protected:
    void findTarget() override;
    const Node* target() const override { return layoutElement ? &layoutElement->node() : nullptr; }
    void jumpTo(State state) override { setSize(sizeOf(state)); }
    void animateTo(State state) override;
    Motion motion() const override { return Motion::moves; }

private:
    Vec2 sizeOf(State state) const;
    void setSize(Vec2 size);
};

struct QorPositionNames : QorUsualNames<Vec3> {
    static constexpr std::string_view start = "startPosition", end = "endPosition";
};
class QorDoMoveTransform : public QorDoNodeValue<QorPositionNames> {
public:
    bool isLocal = false;  // positions are relative to its parent
    // The curves count once easeMethod is custom; the default eases outQuint and inQuint do not
    // use them.
    QorDoMoveTransform() { onParameters.easeCurve = offParameters.easeCurve = Curve::easeInOut(); }
    static void describe(Fields<QorDoMoveTransform>& f);

protected:
    // Must read in the same space as setValue() writes, or a tween from the current place would
    // jump.
    Vec3 value() const override { return isLocal ? targetTransform->localPosition() : targetTransform->position(); }
    void setValue(const Vec3& position) override;
    Motion motion() const override { return Motion::appears; }
};

struct QorPivotNames : QorUsualNames<Vec2> {
    static constexpr std::string_view start = "startPivot", end = "endPivot";
    static Value hidden() { return Vec2(0.5f); }
    static Value shown() { return Vec2(0.5f); }
};
class QorDoPivot : public QorDoValue<QorPivotNames> {
public:
    Ref<Element> targetRectTransform;
    static void describe(Fields<QorDoPivot>& f);

protected:
    void findTarget() override;
    const Node* target() const override { return targetRectTransform ? &targetRectTransform->node() : nullptr; }
    Vec2 value() const override { return targetRectTransform->pivot(); }
    void setValue(const Vec2& pivot) override { targetRectTransform->setPivot(pivot); }
    Motion motion() const override { return Motion::moves; }
};

struct QorRotationNames : QorUsualNames<Vec3> {  // degrees in the world
    static constexpr std::string_view start = "startRotation", end = "endRotation";
};
// Turns by the given number of degrees: an end of 0,0,720 turns twice.
class QorDoRotate : public QorDoNodeValue<QorRotationNames> {
public:
    static void describe(Fields<QorDoRotate>& f);

protected:
    // A rotation keeps no count of full turns: after a showing that ends at 0,0,720, hiding starts
    // from about 0 and does not unwind the two turns.
    Vec3 value() const override { return eulerAngles(targetTransform->rotation()); }
    void setValue(const Vec3& angles) override { targetTransform->setRotation(eulerRotation(angles)); }
    Motion motion() const override { return Motion::moves; }
};
// Turns by the shortest way.
class QorDoRotateWorldSpace : public QorDoRotate {
public:
    static void describe(Fields<QorDoRotateWorldSpace>& f) { f.inherit<QorDoRotate>(); }

protected:
    void findTarget() override;  // the blueprint must name it
    // Mixes rotations instead of angles. Around one axis from 350 to 10 degrees, mixed angles
    // would pass 180, while this turns 20 degrees through 0.
    void show(const Vec3& from, const Vec3& to, float share) override {
        targetTransform->setRotation(mix(eulerRotation(from), eulerRotation(to), share));
    }
};

struct QorScaleNames : QorUsualNames<Vec3> {
    static constexpr std::string_view start = "startScale", end = "endScale";
    static Value shown() { return Vec3(1); }
};
// Always hides from its full size, even if it was still growing.
class QorDoScale : public QorDoNodeValue<QorScaleNames> {
public:
    static void describe(Fields<QorDoScale>& f);

protected:
    Vec3 value() const override { return targetTransform->localScale(); }
    void setValue(const Vec3& scale) override { targetTransform->setLocalScale(scale); }
    void animateTo(State state) override;
    Motion motion() const override { return Motion::appears; }
};

// A panel that opens as far as its active items need.
class QorDoVariableExpandCollapse : public QorDoTween {
public:
    // Opening and closing share this duration, and animateTo() gives them the same ease and no
    // delay.
    float collapsedHeight = 0, duration = 1;
    Ref<Element> rect;
    std::vector<Ref<Element>> heightItems;

    float ExpandedHeight() const;
    // With active items of 30 and 20 and collapsedHeight 40, this is 90 - 40 = 50. It lays out the
    // panel on the way, as ExpandedHeight() does.
    float ExpandAmount() const { return ExpandedHeight() - collapsedHeight; }
    static void describe(Fields<QorDoVariableExpandCollapse>& f);

protected:
    void findTarget() override;
    const Node* target() const override { return rect ? &rect->node() : nullptr; }
    void jumpTo(State state) override;
    void animateTo(State state) override;
    Motion motion() const override { return Motion::moves; }
};

}
