#pragma once
#include "engine/interface/TextField.h"

namespace Game {

using namespace engine;

// A slider and a text field that show the same number. While the player writes in the field, the slider does not move.
class SliderWithInput : public Component {
public:
    float value() const { return slider->value(); }
    void setValue(float value) { slider->setValue(value); }
    float minValue() const { return slider->least; }
    float maxValue() const { return slider->most; }
    void setMinValue(float value) { slider->setRange(value, slider->most); }
    void setMaxValue(float value) { slider->setRange(slider->least, value); }
    Event<float>& onValueChanged() { return slider->onValueChanged; }

    void created() override;
    void started() override { showValue(); }
    static void describe(Fields<SliderWithInput>&) {}

private:
    void fieldChanged();
    void fieldLeft();
    void showValue();
    Ref<Slider> slider;
    Ref<TextField> input;
    bool allowSliderUpdate = false;
};

}
