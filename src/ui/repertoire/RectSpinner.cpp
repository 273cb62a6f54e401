#include "ui/repertoire/RectSpinner.h"

namespace Game {

namespace {
const ComponentClass<RectSpinner> rectSpinnerClass("RectSpinner");
const ComponentClass<ZeroRotation> zeroRotationClass("ZeroRotation");
const ComponentClass<CardBackDisplay> cardBackDisplayClass("CardBackDisplay");
constexpr float degreesASecond = 6;  // at a speed of one turn a minute
}

// Seen from the front, a negative turn about the axis that points away from the player is clockwise.
void RectSpinner::update() {
    node().setLocalRotation(node().localRotation() *
                            eulerRotation({0, 0, -rotationsPerMinute * degreesASecond * world().time.delta}));
}

void ZeroRotation::update() {
    if (node().rotation() != Quat(1, 0, 0, 0)) node().setRotation(Quat(1, 0, 0, 0));
}

void CardBackDisplay::describe(Fields<CardBackDisplay>& f) {
    f("cardFront", &CardBackDisplay::cardFront);
    f("cardBack", &CardBackDisplay::cardBack);
}

void CardBackDisplay::update() {
    bool isBack = node().localAngles().y > 90;
    if (cardBack) cardBack->setActive(isBack);
    if (cardFront) cardFront->setActive(!isBack);
}

}
