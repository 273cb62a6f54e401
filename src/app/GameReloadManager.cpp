#include "app/GameReloadManager.h"

#include "analytics/AppleAppTrackingTransparency.h"
#include "app/BootFlowManager.h"
#include "core/CrashManager.h"
#include "core/Log.h"
#include "core/publisher/SingletonSceneBehaviour.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/net/Network.h"
#include "engine/tween/Tween.h"
#include "play/modes/GameModeBaseDriver.h"
#include "ui/views/InputLockManager.h"

namespace Game {

void GameReloadManager::schedule(const std::string& reason) {
    if (std::exchange(isScheduled, true)) return;
    if (!reason.empty()) LOG_INFO(reason);
    startRoutine(reload());
}

Routine GameReloadManager::reload() {
    co_await endOfFrame();
    TimeScale::resetToDefault();
    AppleAppTrackingTransparency::resetToDefault();
    CrashManager::leaveBreadcrumb("Reloading");
    world().part<Tweens>().killAll();
    world().onUnhandledRejection = nullptr;  // promises that the old game breaks off are no failures
    // Modes are destroyed first, because they still need services and the network to leave. A mode that was just
    // loading may appear meanwhile.
    for (auto modes = world().findAll<GameModeBaseDriver>(true); !modes.empty();
         modes = world().findAll<GameModeBaseDriver>(true)) {
        for (auto* mode : modes) mode->node().destroy();
        co_await nextFrame();
    }
    world().part<Network>().abortAll();
    if (auto* services = ServiceLocator::instance()) services->destroyServices();
    const std::vector<Node*> roots = world().roots();
    for (Node* root : roots)
        if (root != &node()) root->destroy();
    co_await nextFrame();
    world().part<InputLocks>().removeAll();  // the owners of all locks are gone
    Tarnwick::forgetDestroyedSingletons();
    isScheduled = false;
    BootFlowManager::loadBootScene(world());
}

}
