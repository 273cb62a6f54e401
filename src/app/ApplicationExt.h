/*
 * Quits the app after leaving a breadcrumb, and keeps the current device awake or lets it sleep
 * again.
 */
#pragma once
#include "core/CrashManager.h"
#include "engine/device/Device.h"

namespace Game::ApplicationExt {

inline void Quit() {
    CrashManager::leaveBreadcrumb("Quitting application");
    engine::Device::current().quit();
}
inline void neverSleep() { engine::Device::current().keepAwake(nullptr); }  // the screen is on
inline void resetSleepTimeout() { engine::Device::current().letSleep(nullptr); }

}
