#pragma once
#include "engine/world/World.h"

namespace Tarnwick {

using namespace engine;

// What all singletons of the publisher's library do alike.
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
    Ref<Node> sceneNode;  // "Singletons": carries those that were made on demand
};

// Base of a manager of the publisher's library. The first one stays and later ones are destroyed, the opposite of the
// game's own managers; one that nobody made is made when it is asked for. Overrides of `created` and `destroyed` call
// these.
template <class T>
class SingletonSceneBehaviour : public Component {
public:
    // None once it was destroyed: that happens when the application ends. From any thread.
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

// A soft restart destroys them although the application goes on. Called when the old ones are gone, before the boot
// scene loads, so that they come to life again.
inline void forgetDestroyedSingletons() { World::current().part<SingletonLoomObjects>().forgetDestroyed(); }

}
