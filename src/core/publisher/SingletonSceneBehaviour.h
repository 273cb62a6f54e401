#pragma once
#include "engine/world/World.h"

namespace Tarnwick {

using namespace engine;

// Runs actions from any thread on the thread that runs the game.
namespace LoomThreadDispatcher {

enum class When { NextFrame, AtOnceOnMainThread };

void Invoke(std::function<void()> action, When when = When::NextFrame);
// Returns once the action has run, and throws what the action threw. Never call it from work for which the main thread
// is waiting.
void InvokeAndWait(const std::function<void()>& action);

}

// The common part of all singletons of the publisher's library.
class SingletonLoomObjects {
public:
    struct Kind {
        const std::type_info& type;
        std::vector<Component*> (*findAll)(const World&);
        void (*create)(Node& node);
    };
    Component* instance(const Kind& kind);  // from any thread
    void awake(const Kind& kind, Component& made);
    void onDestroy(const Kind& kind, const Component& destroyed);
    void forgetDestroyed();

private:
    struct Slot {
        Component* instance = nullptr;
        bool wasDestroyed = false;
    };
    Slot& slot(const Kind& kind) { return slots[kind.type]; }
    void findOrMake(const Kind& kind);

    std::mutex mutex;
    OrderedMap<std::type_index, Slot> slots;
    Ref<Node> sceneNode;  // "Singletons": holds those that were made on demand
};

// The base for managers of the publisher's library. Unlike the game's own managers, the first one stays and later ones
// are destroyed. One that does not exist is made when it is asked for. Overrides of `created` and `destroyed` must call
// these.
template <class T>
class SingletonSceneBehaviour : public Component {
public:
    // None once it was destroyed, which happens when the application ends. From any thread.
    static T* Instance() { return static_cast<T*>(World::current().part<SingletonLoomObjects>().instance(kind())); }

    void created() override { world().template part<SingletonLoomObjects>().awake(kind(), *this); }
    void destroyed() override { world().template part<SingletonLoomObjects>().onDestroy(kind(), *this); }

private:
    static const SingletonLoomObjects::Kind& kind() {
        static_assert(std::is_base_of_v<SingletonSceneBehaviour, T>, "the argument is the class itself");
        static const SingletonLoomObjects::Kind kind{typeid(T),
                                                     [](const World& world) {
                                                         auto found = world.findAll<T>(true);
                                                         return std::vector<Component*>(found.begin(), found.end());
                                                     },
                                                     [](Node& node) { node.add<T>(); }};
        return kind;
    }
};

// A soft restart destroys the singletons although the application goes on. Call this when the old ones are gone and
// before the boot scene loads, so that new ones can be made.
inline void forgetDestroyedSingletons() { World::current().part<SingletonLoomObjects>().forgetDestroyed(); }

}
