#pragma once
#include "engine/interface/Element.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// Lets a text swell and sink again, every two seconds. Several such texts start at different moments.
class TextScaleAnimation : public Component {
public:
    Ref<Element> scaleText;  // its own element when none is named
    float textScaleMin = 1.2f, textScaleMax = 1;
    float scaleTimeMin = 0.5f, scaleTimeMax = 0.5f;  // seconds

    void started() override;
    void destroyed() override { readySequence.kill(); }
    static void describe(Fields<TextScaleAnimation>& f);

private:
    void show(float seconds);
    Tween readySequence;
};

}
