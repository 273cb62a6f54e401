#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Keeps a root node when another scene is loaded; inside another node it lives as long as that one.
inline void SafeDontDestroyOnLoad(Node& node) {
    if (!node.parent()) node.keepOnSceneLoad();
}

// Base of every manager: the newest one of its class is `T::instance()`. Overrides of `created` call this one first,
// overrides of `destroyed` last.
template <class T>
class SceneBehaviourSingleton : public Component {
public:
    static T* instance() { return registration().theInstance; }
    static bool instanceValid() { return instance() != nullptr; }
    static bool instanceInvalid() { return !instanceValid(); }

    void created() override {
        registration().theInstance = static_cast<T*>(this);
        SafeDontDestroyOnLoad(node());
    }
    // Clears the registration whoever holds it, an older manager that lingers included.
    void destroyed() override { registration().theInstance = nullptr; }

private:
    struct InstanceContainer {
        T* theInstance = nullptr;
    };
    static InstanceContainer& registration() { return World::current().part<InstanceContainer>(); }
};

// Keeps its node across scene loads.
class DontDestroy : public Component {
public:
    void created() override { SafeDontDestroyOnLoad(node()); }
};

}
