#pragma once
#include <atomic>
#include <filesystem>
#include <thread>

#include "engine/async/Promise.h"
#include "engine/object/Event.h"
#include "engine/time/Time.h"
#include "engine/world/Node.h"

namespace engine {

class Component;
class Device;
class Node;
std::shared_ptr<Device> plainDevice();  // without a screen, as tests need it

// The time of the frame being stepped, in seconds.
struct FrameTime {
    static constexpr float fixedStep = 1 / 60.0f;
    static constexpr float longestFrame = 5 / 60.0f;  // a single longer frame counts as this long

    float delta = 0;      // game time that passed: scaled, cut at the longest frame; in a fixed step, the fixed step
    float realDelta = 0;  // real time that passed, whole
    double game = 0;      // since the start of the world
    double real = 0;
    float scale = 1;  // of game time; 0 holds it
    std::int64_t frame = 0;
};

// One whole game: its nodes, clocks, random numbers, preferences, data folder and whatever the layers above keep in it.
// Nothing of a game is global, so two players may meet in one process. `current` is the game that this thread is
// stepping; work sent to other threads carries its game along.
class World {
public:
    struct Settings {
        std::shared_ptr<Clock> clock = std::make_shared<SystemClock>();
        std::filesystem::path dataFolder;  // empty: nothing is kept
        // Where Content looks.
        std::vector<std::filesystem::path> contentFolders{"content", "build/content"};
        std::uint64_t seed = 1;  // of all random numbers
        std::shared_ptr<Device> device = plainDevice();
        bool usesThreads = true;  // false: background work runs at the start of the next frame, the same way each time
    };
    World();
    explicit World(Settings settings);
    World& operator=(World&&) = delete;
    ~World();

    static World& current();
    static World* currentOrNone();
    // Makes a world the current one of this thread while it lives.
    class Scope {
    public:
        explicit Scope(World& world);
        ~Scope();
        Scope& operator=(Scope&&) = delete;

    private:
        World* outer;
    };

    // Steps everything once, in the one order written down in World.cpp. `elapsed` is the real time since the last
    // frame.
    void frame(float elapsed = FrameTime::fixedStep);

    FrameTime time;
    const Settings& settings() const { return setup; }
    const Clock& clock() const { return *setup.clock; }

    // The moments of a frame that the picture and others take part in, in this order after `lateUpdate`.
    Event<> beforeDrawing;  // last-moment hooks of renderers
    Event<> offscreenCameras;
    Event<> mainCamera;
    Event<> interfaceDrawing;

    // Runs on this world's thread at the start of the next frame. From any thread; in the order posted.
    void post(std::function<void()> action);
    // Where it is stepped, or made.
    bool isOnOwnThread() const { return steppedOn.load() == std::this_thread::get_id(); }
    bool isEnding() const { return ending; }  // nothing posted runs any more

    // The one T of this game, made at first use with T(World&) or T(): what would otherwise be a global variable.
    // Parts end in the reverse order of their making, after all nodes.
    template <class T>
    T& part();

    // Nodes without a parent. See Node for the rest of the tree.
    const std::vector<Node*>& roots() const { return rootNodes; }
    template <class T>
    T* find() const;  // the first active one
    template <class T>
    std::vector<T*> findAll(bool alsoInactive = false) const;
    Node* findNode(std::string_view path) const { return Node::find(rootNodes, path); }  // "Hole/Flag"
    // Destroys all root nodes but those marked with Node::keepOnSceneLoad.
    void clearScene();

    // What nobody handled: by default it is logged. The filter drops what counts as nothing, by returning false.
    std::function<bool(const Failure&)> unhandledRejectionFilter;
    std::function<void(const Failure&)> onUnhandledRejection;
    // A hook, a routine or a posted action that threw. The frame goes on with the next one.
    std::function<void(const Failure&, std::string_view where)> onException;
    void report(const Failure& failure, std::string_view where) const;

    // The application was put aside, got or lost the focus, or ends: tells all components.
    void pause(bool isPaused);
    void focus(bool hasFocus);
    void quit();
    bool isPaused() const { return paused; }

private:
    friend class Component;
    friend class Node;
    friend class detail::PromiseCore;

    struct HookList;  // components that override one hook, in the order in which they were enabled
    enum FrameHook { Start, FixedUpdate, Update, LateUpdate, frameHooks };

    void runPosted();
    void runFixedSteps();
    void runHook(FrameHook hook);
    void destroyPending();
    void reportRejections();
    void rejected(detail::PromisePointer promise) { rejections.push_back(std::move(promise)); }
    template <class F>
    void guarded(std::string_view where, F call) const;
    void enter(Component& component);
    void leave(Component& component);
    using Part = std::unique_ptr<void, void (*)(void*)>;  // with what ends it
    void* partAt(std::size_t index, Part (*make)(World&));
    static std::size_t nextPartIndex();

    Settings setup;
    bool paused = false;
    std::atomic<std::thread::id> steppedOn = std::this_thread::get_id();
    std::atomic<bool> ending = false;
    float fixedDebt = 0;  // game time that no fixed step has used yet

    std::mutex postedMutex;
    std::vector<std::function<void()>> posted;

    static constexpr std::size_t mostParts = 1024;
    std::array<std::atomic<void*>, mostParts> parts{};
    std::recursive_mutex partsMutex;
    std::vector<Part> partsInOrder;

    std::unique_ptr<HookList[]> hookLists;
    std::vector<Node*> rootNodes;
    std::vector<std::unique_ptr<Node>> doomedNodes;
    std::vector<std::unique_ptr<Component>> doomedComponents;
    std::vector<detail::PromisePointer> rejections;
};

template <class T>
T& World::part() {
    static const std::size_t index = nextPartIndex();
    if (void* made = parts[index].load(std::memory_order_acquire)) return *static_cast<T*>(made);
    return *static_cast<T*>(partAt(index, [](World& world) {
        auto make = [&world] {
            if constexpr (std::is_constructible_v<T, World&>)
                return new T(world);
            else
                return (void)world, new T();
        };
        return Part(make(), [](void* part) { delete static_cast<T*>(part); });
    }));
}

template <class T>
T* World::find() const {
    for (Node* root : rootNodes)
        if (T* found = root->findBelow<T>()) return found;
    return nullptr;
}
template <class T>
std::vector<T*> World::findAll(bool alsoInactive) const {
    std::vector<T*> found;
    for (Node* root : rootNodes) root->collect(found, alsoInactive ? Inactive::Include : Inactive::Skip);
    return found;
}

template <class F>
void World::guarded(std::string_view where, F call) const {
    try {
        call();
    } catch (...) {
        report(Failure::current(), where);
    }
}

}
