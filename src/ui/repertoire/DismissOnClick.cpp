/*
 * Both components poll the input in every update: one fires a delayed onDismiss while something is
 * down, the other compares with the frame before to find the release.
 */
#include "ui/repertoire/DismissOnClick.h"

#include "engine/input/Input.h"
#include "engine/tween/Tween.h"

namespace Game {

namespace {
const ComponentClass<DismissOnClick> dismissOnClickClass("DismissOnClick");
const ComponentClass<DismissOnClickUp> dismissOnClickUpClass("DismissOnClickUp");
constexpr Seconds dismissDelay = 0.1s;
}

void DismissOnClick::update() {
    if (!world().part<Input>().isAnyDown()) return;
    callLater(this, dismissDelay, [this] {
        // Asked again after the delay, as an earlier call may have closed the popup.
        if (node().isActiveInTree()) onDismiss();
    }).onRealTime();
}

void DismissOnClickUp::update() {
    bool isDown = world().part<Input>().isAnyDown();
    if (std::exchange(pressed, isDown) && !isDown) onDismiss();
}

}
