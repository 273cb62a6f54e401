#pragma once
#include "engine/interface/Graphic.h"

namespace Game {

using namespace engine;

// Takes a graphic through a list of colours, by itself or step by step.
class ColorCycle : public Component {
public:
    Ref<Graphic> cycleTarget;       // the graphic beside it when none is named
    float colorChangeInterval = 1;  // seconds from one to the next
    std::vector<Color> colors;      // at least one

    void startAutoCycle();
    void stopAutoCycle();  // back to the default colour
    void nextColor();
    void setDefaultColor(Color color);
    bool isCycling() const { return autoCycle; }

    void created() override;
    void destroyed() override { cleanup(); }
    static void describe(Fields<ColorCycle>& f);

private:
    void cleanup();
    void goTo(Color color);
    void goToNextInCycle(std::size_t index);
    Color defaultColor;
    Tween change;
    bool autoCycle = false;
    std::size_t currentColorIndex = 0;
};

}
