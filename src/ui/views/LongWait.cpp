#include "ui/views/LongWait.h"

#include "ui/views/InputLockManager.h"

namespace Game {

static const ComponentClass<LongWait> longWaitClass("LongWait");

static constexpr float longWait = 2.5;  // seconds

void LongWait::describe(Fields<LongWait>& f) {
    f("content", &LongWait::content);
    f.method("goOn", &LongWait::goOn);
}

bool LongWait::isLong() const { return waited >= longWait; }

void LongWait::update() {
    const auto* locks = InputLockManager::instance();
    const bool isWaiting = locks && locks->isLocked() && locks->inputLockView->isLockVisible;
    waited = isWaiting ? waited + world().time.delta : 0;
    if (content->isActive() != isLong()) content->setActive(isLong());
}

LongWait::Ended LongWait::end() {
    if (!isLong()) return Ended::Nothing;
    auto& loads = world().part<LoadsUnderWay>();
    if (loads.count > 0) return ++loads.timesCalledOff, Ended::Loads;
    InputLockManager::instance()->removeAllLocks();
    return Ended::Locks;
}

}
