/*
 * Keeps one component per type and lets any thread ask for it. `instance` answers from the type's
 * slot if it can, and otherwise has the world's thread run `findOrMake`, which adopts an existing
 * component or creates one. Both ways lead through `awake`, where the first to arrive takes the
 * slot. Once that one is destroyed, `instance` returns null until `forgetDestroyed` is called.
 */
#include "core/publisher/SingletonSceneBehaviour.h"

#include <future>

#include "engine/log/Log.h"

namespace Tarnwick {

namespace LoomThreadDispatcher {

void Invoke(std::function<void()> action, When when) {
    World& world = World::current();
    if (when == When::AtOnceOnMainThread && world.isOnOwnThread())
        action();
    else
        world.post(std::move(action));
}

void InvokeAndWait(const std::function<void()>& action) {
    World& world = World::current();
    // A posted action could not run while its own thread waits here, so it runs directly.
    if (world.isOnOwnThread()) return action();
    auto task = std::make_shared<std::packaged_task<void()>>(action);
    std::future<void> done = task->get_future();
    world.post([task] { (*task)(); });
    while (done.wait_for(std::chrono::milliseconds(10)) != std::future_status::ready)
        if (world.isEnding()) throw std::runtime_error("the game ends: its main thread runs nothing more");
    done.get();
}

}

static std::string singletonName(const SingletonLoomObjects::Kind& kind) {
    auto* known = findComponentClass(kind.type);
    return known ? known->name : kind.type.name();
}

static void refuseDuplicate(const SingletonLoomObjects::Kind& kind, Component& duplicate) {
    logError("[SingletonLoomObject] Something went really wrong  - there should never be more than 1 " +
             singletonName(kind) + " singleton!");
    duplicate.destroy();
}

Component* SingletonLoomObjects::instance(const Kind& kind) {
    {
        std::lock_guard lock(mutex);
        if (slot(kind).wasDestroyed) {
            logWarning("[SingletonLoomObject] Instance '" + singletonName(kind) +
                       "' already destroyed on application quit. Won't create again - returning null.");
            return nullptr;
        }
        if (slot(kind).instance) return slot(kind).instance;
    }
    // The lock must be free by now, as `awake` takes the same mutex, which is not recursive.
    LoomThreadDispatcher::InvokeAndWait([this, &kind] { findOrMake(kind); });
    std::lock_guard lock(mutex);
    return slot(kind).instance;
}

void SingletonLoomObjects::findOrMake(const Kind& kind) {
    World& world = World::current();
    for (Component* found : kind.findAll(world)) awake(kind, *found);
    {
        std::lock_guard lock(mutex);
        // Set if the search found one, or if another thread's request was served first.
        if (slot(kind).instance) return;
    }
    if (!sceneNode) {
        sceneNode = Node::create("Singletons");
        sceneNode->keepOnSceneLoad();
    }
    kind.create(*sceneNode);  // registers itself
}

// Harmless to repeat for the registered component, which `findOrMake` may find again.
void SingletonLoomObjects::awake(const Kind& kind, Component& made) {
    Component* first;
    {
        std::lock_guard lock(mutex);
        first = slot(kind).instance;
        if (!first) slot(kind).instance = &made;
    }
    if (!first && !made.node().parent()) made.node().keepOnSceneLoad();
    // Done outside the lock, because destroying the duplicate can lead to `onDestroy`, which takes
    // it.
    if (first && first != &made) refuseDuplicate(kind, made);
}

void SingletonLoomObjects::onDestroy(const Kind& kind, const Component& destroyed) {
    std::lock_guard lock(mutex);
    // A refused duplicate does not match, so its end leaves the slot alone.
    if (slot(kind).instance == &destroyed) slot(kind) = {nullptr, true};
}

void SingletonLoomObjects::forgetDestroyed() {
    std::lock_guard lock(mutex);
    for (auto& [type, slot] : slots) slot.wasDestroyed = false;
}

}
