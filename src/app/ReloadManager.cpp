/*
 * Carries out a restart within the running process: it waits for the end of the frame, stops
 * tweens, destroys the services and the scene, and loads the boot scene.
 */
#include "app/ReloadManager.h"

#include "app/BootFlowManager.h"
#include "core/CrashManager.h"
#include "core/Log.h"
#include "core/services/ServiceLocator.h"
#include "engine/tween/Tween.h"

namespace Game {

void ReloadManager::reloadNextFrame(const std::string& reason) {
    if (!instance() || std::exchange(instance()->willReloadNextFrame, true)) return;
    LOG_INFO(reason);
    instance()->startRoutine(instance()->reload());
}

Routine ReloadManager::reload() {
    co_await endOfFrame();
    CrashManager::leaveBreadcrumb("Reloading");
    willReloadNextFrame = false;
    world().time.scale = 1;
    world().part<Tweens>().killAll();
    if (auto* services = ServiceLocator::instance()) services->destroyServices();
    // A copy, so that destroying nodes cannot disturb the loop. This manager's own node is spared
    // because it runs the routine.
    const std::vector<Node*> roots = world().roots();
    for (Node* root : roots)
        if (root != &node()) root->destroy();
    co_await nextFrame();
    BootFlowManager::loadBootScene(world());
}

}
