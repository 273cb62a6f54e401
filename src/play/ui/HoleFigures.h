#pragma once
#include "engine/interface/Graphic.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"

namespace Game {

using namespace engine;

class Golfer;

// What a player wants to know before each shot, in the corners of the screen: how far away and how high the
// flag is, and which stroke is next. Shown while the player aims, swings or putts. Its blueprint has the labels
// that the mode can fill.
class HoleFigures : public Component {
public:
    Ref<Label> flagDistance, flagHeight, strokes;

    static void describe(Fields<HoleFigures>& f);

private:
    void update() override;
    void show(const Golfer& golfer);

    Ref<CanvasGroup> canvasGroup;
    bool isShown = false;
    std::string shown;  // the three texts, so that labels are set only when one changes
};

// Stays over the hole's flag wherever the player looks from. Its icon is switched off while the flag is out of sight.
class FlagIconController : public Component {
public:
    float flagYOffset = 9;  // feet above the foot of the flag

    void lateUpdate() override;
    static void describe(Fields<FlagIconController>& f);

private:
    bool isBehindFigures() const;
    Ref<Graphic> flagIcon;
};

}
