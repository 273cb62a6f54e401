/*
 * Keeps a slider and a text field in step, with the slider holding the real number. Slider changes
 * are written to the field; text reaches the slider only while allowSliderUpdate is set, which
 * focus on the field clears and leaving or submitting sets again.
 */
#include "ui/widgets/SliderWithInput.h"

#include <cmath>

#include "core/text/NumberExtensions.h"
#include "engine/interface/PointerInput.h"
#include "engine/world/World.h"

namespace Game {

const ComponentClass<SliderWithInput> sliderWithInputClass("SliderWithInput");

void SliderWithInput::created() {
    slider = node().findBelow<Slider>(Inactive::Include);
    input = node().findBelow<TextField>(Inactive::Include);
    slider->onValueChanged.subscribe(this, [this](float) { showValue(); });
    input->onValueChanged.subscribe(this, [this](const std::string&) { fieldChanged(); });
    input->onEndEdit.subscribe(this, [this](const std::string&) { fieldLeft(); });
    input->onSubmit.subscribe(this, [this](const std::string&) { fieldLeft(); });
    world().part<PointerInput>().focusChanged.subscribe(this, [this](Component* focused) {
        if (input && focused == input.get()) allowSliderUpdate = false;
    });
}

// Written silently, so that the field does not report the text back and move the slider to a
// rounded number.
void SliderWithInput::showValue() { input->setTextSilently(toCulturalInvariantString(slider->value())); }

void SliderWithInput::fieldLeft() {
    // Has to come first, or fieldChanged() would ignore the finished text.
    allowSliderUpdate = true;
    fieldChanged();
    showValue();  // shows the value that the slider made of it
}

// Text that is not a number moves nothing.
void SliderWithInput::fieldChanged() {
    if (!allowSliderUpdate) return;
    auto number = parseWithCulturalInvariance(input->text());
    if (number && std::isfinite(*number)) slider->setValue(*number);
}

}
