/*
 * Swings the node's scale between 1 and `least`: with the defaults, down to 0.9 in one second and
 * back to 1 in the next, over and over.
 */
#include "ui/widgets/Breathing.h"

#include "engine/tween/MotionSetting.h"

namespace Game {

static const ComponentClass<Breathing> breathingClass("Breathing");

void Breathing::describe(Fields<Breathing>& f) {
    f.optional("least", &Breathing::least);
    f.optional("seconds", &Breathing::seconds);
}

void Breathing::started() {
    if (world().part<MotionSetting>().isReduced()) return;
    tween(this, 1.0f, least, Seconds(seconds), [this](float scale) { node().setLocalScale(Vec3(scale)); })
        .loops(-1, LoopType::yoyo)
        .onRealTime();
}

}
