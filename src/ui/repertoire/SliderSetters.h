#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "engine/interface/ScrollView.h"
#include "ui/widgets/AnimatorParameterSetter.h"

// Components that let parts of a blueprint follow a slider or a scroll view. They all act once at the start, and then
// only on changes.
namespace Game {

enum class ScrollAxis { vertical, horizontal };

// Moves the visible part of a picture with the scroll view: a backdrop that moves along more slowly.
class ScrollPositionToRawImageUV : public Component, public IDisableUIWhenInvisible {
public:
    Ref<ScrollView> scrollRect;
    ScrollAxis scrollDirection = ScrollAxis::vertical;
    Ref<Picture> rawImage;
    Element::Axis uvAxis = Element::X;
    float multiplier = 1;
    void lateUpdate() override;
    static void describe(Fields<ScrollPositionToRawImageUV>& f);

private:
    std::optional<float> lastCalculatedUVValue;  // something else may move the picture meanwhile
};

class ScrollPositionToTransformRotation : public Component {
public:
    enum class Axis { x, y, z };
    Ref<ScrollView> scrollRect;
    ScrollAxis scrollDirection = ScrollAxis::vertical;
    Ref<Node> rotateTransform;
    Axis rotateAxis = Axis::x;
    float maxRotation = 360;  // degrees
    void lateUpdate() override;
    static void describe(Fields<ScrollPositionToTransformRotation>& f);

private:
    std::optional<float> lastCalculatedRotation;
};

// Moves the visible part of a picture between two places, by shares that states animate.
class ScrollRawImageUVNormalized : public Component {
public:
    Ref<Picture> rawImage;
    Vec2 startingUVCoordinates{0}, endingUVCoordinates{0};
    float animateXPercentage = 0, animateYPercentage = 0;  // 0 to 1
    // Goes back to the start.
    void initialize();
    void setXPercentageAnimation(float percentage) { place(Element::X, percentage); }  // shows with the next `setUV`
    void setYPercentageAnimation(float percentage) { place(Element::Y, percentage); }
    void setUV();
    void enabled() override { initialize(); }
    void update() override;
    static void describe(Fields<ScrollRawImageUVNormalized>& f);

private:
    void place(Element::Axis axis, float percentage);
    Vec2 previous{0}, corner{0};
};

// Gives a bar its colours and pictures for three ranges of its slider.
class SliderThresholdImageSetter : public Component {
public:
    Ref<Slider> slider;
    float threshold = 0;  // share of the highest value
    Color aboveThresholdColor{0, 0, 1, 1}, belowThresholdColor{1, 0, 0, 1}, sliderMaxColor{0, 1, 0, 1};
    PictureName aboveThresholdSprite, belowThresholdSprite, sliderMaxSprite;
    std::vector<Ref<Graphic>> imagesToGetColors;
    std::vector<Ref<Picture>> imagesToGetSprites;
    void ForceUpdateOnSliderValues();
    void DEBUG_SetTo0() { setTo(0); }
    void DEBUG_SetTo50() { setTo(0.5f); }
    void DEBUG_SetTo100() { setTo(1); }
    void started() override;
    static void describe(Fields<SliderThresholdImageSetter>& f);

private:
    void setTo(float share);
};

class SliderThresholdParameterSetter : public AnimatorParameterBase {
public:
    Ref<Slider> slider;
    std::string floatName;
    // Fired with every change.
    Event<> aboveThresholdMessage, belowThresholdMessage;
    float threshold = 0;  // in the slider's own units
    float aboveThresholdSetValueTo = 0, belowThresholdSetValueTo = 0;
    bool useSliderMaxAsThreshold = false;
    void started() override;
    void update() override;
    static void describe(Fields<SliderThresholdParameterSetter>& f);

private:
    void apply();
    float lastSliderValue = 0;
};

// Reports whether the slider's value went up, went down or reached its end.
class SliderValueChangedEvent : public Component {
public:
    Ref<Slider> slider;  // the one on its own node when none is named
    Event<> increaseEvent, decreaseEvent, maxedEvent;
    Ref<Picture> filledImage;
    bool normalize = false;
    void created() override;
    static void describe(Fields<SliderValueChangedEvent>& f);

private:
    void changed();
    float previousValue = 0;
};

class SliderValueToAnimatorFloat : public AnimatorParameterBase {
public:
    Ref<Slider> slider;
    std::string floatName;
    bool normalize = false;  // the first value is always reported as it is
    void started() override;
    void update() override;
    static void describe(Fields<SliderValueToAnimatorFloat>& f);

private:
    float lastValue = 0;
};

// Writes the slider's value to a text as a whole number, with the same digits in every language.
class SliderValueToTypeset : public Component {
public:
    Ref<Slider> slider;
    Ref<Label> typesetLabel;
    bool x100 = false;
    void started() override;
    static void describe(Fields<SliderValueToTypeset>& f);

private:
    void show();
};

}

template <>
struct engine::EnumRange<engine::Element::Axis> {
    static constexpr int first = 0, count = 2;  // an enumeration without a type can't hold more
};
