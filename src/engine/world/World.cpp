#include "engine/world/World.h"

#include "engine/async/Background.h"
#include "engine/async/Routine.h"
#include "engine/log/Log.h"
#include "engine/tween/Tween.h"

namespace engine {

static thread_local World* currentWorld = nullptr;

struct World::HookList {
    std::vector<Component*> components;  // none in places that were left during a pass
    bool hasHoles = false;
};

World::World() : World(Settings{}) {}
World::World(Settings settings) : setup(std::move(settings)), hookLists(new HookList[frameHooks]) {}

World::~World() {
    Scope scope(*this);
    ending = true;
    do {
        while (!rootNodes.empty()) rootNodes.back()->destroy();
        destroyPending();
    } while (!rootNodes.empty());         // what ended may have made something
    detail::finishBackgroundWork(*this);  // it may use any part
    {
        std::vector<std::function<void()>> unheard;  // ends outside the lock, since what it holds may post in turn
        std::lock_guard lock(postedMutex);
        unheard.swap(posted);
    }
    while (!partsInOrder.empty()) partsInOrder.pop_back();
}

World& World::current() {
    assert(currentWorld && "no game is being stepped on this thread");
    return *currentWorld;
}
World* World::currentOrNone() { return currentWorld; }

World::Scope::Scope(World& world) : outer(std::exchange(currentWorld, &world)) {}
World::Scope::~Scope() { currentWorld = outer; }

// A single long frame is a hitch: what moves goes on from where it was. Where one follows another, the machine draws
// slowly. Then the game plays what it has no time to draw, since servers and other players wait for nobody.
static float timeToPlay(float elapsed, float before) {
    constexpr float slowest = 0.5f;  // seconds; below two pictures a second nobody can play
    const bool isSlow = std::min(elapsed, before) > FrameTime::longestFrame;
    return std::min(elapsed, isSlow ? slowest : FrameTime::longestFrame);
}

void World::frame(float elapsed) {
    Scope scope(*this);
    steppedOn = std::this_thread::get_id();
    setup.clock->frameStarts(elapsed);
    time.delta = timeToPlay(elapsed, time.realDelta) * time.scale;
    time.realDelta = elapsed;
    time.real += elapsed;
    time.game += time.delta;
    ++time.frame;

    runPosted();  // what other threads and the network sent
    runFixedSteps();
    runHook(Start);  // components that have become active
    runHook(Update);
    part<Tweens>().step(*this);  // and delayed calls
    part<RoutineSchedule>().step(false);
    runHook(LateUpdate);
    guarded("beforeDrawing", [this] { beforeDrawing(); });
    guarded("offscreenCameras", [this] { offscreenCameras(); });
    guarded("mainCamera", [this] { mainCamera(); });
    guarded("interfaceDrawing", [this] { interfaceDrawing(); });
    part<RoutineSchedule>().step(true);  // those that wait for the end of the frame
    destroyPending();
    reportRejections();
}

void World::report(const Failure& failure, std::string_view where) const {
    if (onException)
        onException(failure, where);
    else
        logError("exception in " + std::string(where) + ": " + failure.message());
}

void World::post(std::function<void()> action) {
    std::lock_guard lock(postedMutex);
    posted.push_back(std::move(action));
}

void World::runPosted() {
    std::vector<std::function<void()>> actions;
    {
        std::lock_guard lock(postedMutex);
        actions.swap(posted);
    }
    for (auto& action : actions) guarded("a posted action", action);
}

void World::runFixedSteps() {
    float frameDelta = time.delta;
    fixedDebt += frameDelta;
    time.delta = FrameTime::fixedStep;
    constexpr float tolerance = 1e-5f;  // frames of exactly one step must not miss one through rounding
    while (fixedDebt >= FrameTime::fixedStep - tolerance) {
        fixedDebt -= FrameTime::fixedStep;
        runHook(FixedUpdate);
    }
    time.delta = frameDelta;
}

void World::enter(Component& component) {
    if (!component.frameHooks) return;
    for (int hook = 0; hook < frameHooks; ++hook) {
        bool isWanted = hook == Start ? !component.wasStarted : component.frameHooks >> hook & 1;
        if (!isWanted || component.places[hook] >= 0) continue;
        component.places[hook] = std::int32_t(hookLists[hook].components.size());
        hookLists[hook].components.push_back(&component);
    }
}

void World::leave(Component& component) {
    for (int hook = 0; hook < frameHooks; ++hook) {
        std::int32_t place = std::exchange(component.places[hook], -1);
        if (place < 0) continue;
        hookLists[hook].components[place] = nullptr;
        hookLists[hook].hasHoles = true;
    }
}

// A component that comes during a pass waits for the next one, but starts still happen in this one.
void World::runHook(FrameHook hook) {
    HookList& list = hookLists[hook];
    static constexpr std::string_view names[] = {"started", "fixedUpdate", "update", "lateUpdate"};
    for (std::size_t i = 0, count = list.components.size(); i < (hook == Start ? list.components.size() : count); ++i) {
        Component* component = list.components[i];
        if (!component) continue;
        if (hook == Start) {
            list.components[i] = nullptr;
            list.hasHoles = true;
            component->places[Start] = -1;
            component->wasStarted = true;
        } else if (!component->wasStarted) {
            continue;
        }
        guarded(names[hook], [&] {
            switch (hook) {  // a table of member functions is miscompiled under the sanitizers
                case Start: return component->started();
                case FixedUpdate: return component->fixedUpdate();
                case Update: return component->update();
                default: return component->lateUpdate();
            }
        });
    }
    if (!list.hasHoles) return;
    std::erase(list.components, nullptr);
    for (std::size_t i = 0; i < list.components.size(); ++i) list.components[i]->places[hook] = std::int32_t(i);
    list.hasHoles = false;
}

// Everything stays in memory until the last hook has run, since hooks look at their neighbours.
void World::destroyPending() {
    std::vector<std::unique_ptr<Node>> nodes;
    std::vector<std::unique_ptr<Component>> components;
    auto bury = [this](Component& component) {
        if (std::exchange(component.isLive, false)) guarded("disabled", [&] { component.disabled(); });
        if (std::exchange(component.wasCreated, false)) guarded("destroyed", [&] { component.destroyed(); });
    };
    auto buryAll = [&](auto& self, Node& node) -> void {
        for (std::size_t i = 0; i < node.parts.size(); ++i) bury(*node.parts[i]);
        for (std::size_t i = 0; i < node.below.size(); ++i) self(self, *node.below[i]);
    };
    while (!doomedNodes.empty() || !doomedComponents.empty()) {
        auto nodesNow = std::move(doomedNodes);
        auto componentsNow = std::move(doomedComponents);
        doomedNodes.clear(), doomedComponents.clear();
        for (auto& component : componentsNow) bury(*component), components.push_back(std::move(component));
        for (auto& node : nodesNow) buryAll(buryAll, *node), nodes.push_back(std::move(node));
    }
    for (auto& component : components) component->routines.reset();
}

void World::reportRejections() {
    auto found = std::move(rejections);
    rejections.clear();
    for (auto& promise : found) {
        if (promise->isHandled) continue;
        promise->isHandled = true;
        if (unhandledRejectionFilter && !unhandledRejectionFilter(promise->failure)) continue;
        if (onUnhandledRejection)
            onUnhandledRejection(promise->failure);
        else
            logError("unhandled rejection of promise " + std::to_string(promise->id) + " " + promise->name + ": " +
                     promise->failure.message());
    }
}

void World::clearScene() {
    for (Node* root : std::vector<Node*>(rootNodes))
        if (!root->isKeptOnSceneLoad()) root->destroy();
}

void World::pause(bool isPaused) {
    if (std::exchange(paused, isPaused) == isPaused) return;
    Scope scope(*this);
    for (Component* component : findAll<Component>())
        if (component->isActive()) guarded("applicationPaused", [&] { component->applicationPaused(isPaused); });
}

void World::focus(bool hasFocus) {
    Scope scope(*this);
    for (Component* component : findAll<Component>())
        if (component->isActive()) guarded("applicationFocused", [&] { component->applicationFocused(hasFocus); });
}

void World::quit() {
    Scope scope(*this);
    for (Component* component : findAll<Component>())
        if (component->isActive()) guarded("applicationQuits", [&] { component->applicationQuits(); });
}

std::size_t World::nextPartIndex() {
    static std::atomic<std::size_t> next = 0;
    std::size_t index = next++;
    assert(index < mostParts);
    return index;
}

void* World::partAt(std::size_t index, Part (*make)(World&)) {
    std::lock_guard lock(partsMutex);
    if (void* made = parts[index].load()) return made;
    Part made = make(*this);
    parts[index] = made.get();
    partsInOrder.push_back(std::move(made));
    return partsInOrder.back().get();
}

}
