#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Keeps a root node when another scene is loaded. A node inside another one lives as long as that one.
inline void SafeDontDestroyOnLoad(Node& node) {
    if (!node.parent()) node.keepOnSceneLoad();
}

// The base of every manager. `T::instance()` is the newest one of its class. Overrides of `created` must call this one
// first, overrides of `destroyed` must call it last.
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
    // Clears the registration even if it belongs to another manager, such as when an old one is destroyed late.
    void destroyed() override { registration().theInstance = nullptr; }

private:
    struct InstanceContainer {
        T* theInstance = nullptr;
    };
    static InstanceContainer& registration() { return World::current().part<InstanceContainer>(); }
};

// Keeps its node when another scene is loaded.
class DontDestroy : public Component {
public:
    void created() override { SafeDontDestroyOnLoad(node()); }
};

}
