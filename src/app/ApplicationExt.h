#pragma once
#include "core/CrashManager.h"
#include "engine/device/Device.h"

namespace Game::ApplicationExt {

inline void Quit() {
    CrashManager::leaveBreadcrumb("Quitting application");
    engine::Device::current().quit();
}
inline void neverSleep() { engine::Device::current().setSleepTimeout(engine::Device::neverSleep); }  // the screen is on
inline void resetSleepTimeout() { engine::Device::current().setSleepTimeout(engine::Device::systemSleep); }

}
