/*
 * Joins the player's stored wish for less motion with the device's: either one is enough, so
 * setReduced(false) does not overrule the device, which isReduced() asks again whenever no wish of
 * the player's is set.
 */
#include "engine/tween/MotionSetting.h"

#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/world/World.h"

namespace engine {

static const std::string reducedMotionKey = "ReducedMotion";

MotionSetting::MotionSetting(World& world)
    : world(world), reduced(world.part<Preferences>().number(reducedMotionKey) != 0) {}

bool MotionSetting::isReduced() const { return reduced || world.settings().device->wantsLessMotion(); }

void MotionSetting::setReduced(bool isReduced) {
    if (reduced == isReduced) return;
    reduced = isReduced;
    auto& kept = world.part<Preferences>();
    kept.set(reducedMotionKey, std::int64_t(isReduced));
    kept.save();
}

}
