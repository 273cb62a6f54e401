/*
 * Turns the front pointer of the input into down, drag and up events, and does nothing without
 * pointers.
 */
#include "core/input/TouchManager.h"

namespace Game {

static const ComponentClass<TouchManager> touchManagerClass("Qorvane.Core.TouchManager");
static const ComponentClass<FTUEInputController> ftueInputControllerClass("Qorvane.Core.CoreLoom.FTUEInputController");

void TouchManager::update() {
    auto& input = world().part<Input>();
    if (input.pointers().empty()) return;
    Touch first = input.pointers().front();
    bool isNew = input.wentDown(first), isOver = input.wentUp(first);
    if (isNew) OnTouchDown(first);
    // A touch that starts and ends within one update reports down, then up, without a drag.
    if (!isNew && !isOver && first.moved != Vec2(0)) OnTouchDrag(first);
    if (isOver) OnTouchUp(first);
}

}
