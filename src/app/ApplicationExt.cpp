/*
 * Quits the app after leaving a breadcrumb, and switches the current device's sleep timeout
 * between never and the system's own.
 */
#include "app/ApplicationExt.h"

#include "core/CrashManager.h"
#include "engine/device/Device.h"

namespace Game::ApplicationExt {

void Quit() {
    CrashManager::leaveBreadcrumb("Quitting application");
    engine::Device::current().quit();
}
void neverSleep() { engine::Device::current().setSleepTimeout(engine::Device::neverSleep); }
void resetSleepTimeout() { engine::Device::current().setSleepTimeout(engine::Device::systemSleep); }

}
