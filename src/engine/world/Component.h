#pragma once
#include "engine/async/Routine.h"
#include "engine/describe/Fields.h"
#include "engine/object/Object.h"

namespace engine {

class Node;
class World;

// Behaviour of a node. Override the hooks that you need: only those cost anything.
class Component : public Object {
public:
    ~Component() override;

    Node& node() const { return *owner; }
    bool isAttached() const { return owner != nullptr; }  // false in its constructor only
    World& world() const;
    const std::string& name() const;  // of the node

    bool isEnabled() const { return enabledFlag; }
    void setEnabled(bool isEnabled);
    bool isActive() const { return isLive && isAlive(); }  // enabled, and so are its node and all above it
    void destroy();  // takes effect at the end of the frame; every Ref reads none from here on

    // Runs up to its first wait at once, then in each frame, until it ends, is stopped or the component is destroyed.
    RoutineId startRoutine(Routine routine) { return routineList().start(std::move(routine)); }
    void stopRoutine(RoutineId id) {
        if (routines) routines->stop(id);
    }
    void stopAllRoutines() {
        if (routines) routines->stopAll();
    }
    bool isRunning(RoutineId id) const { return routines && routines->isRunning(id); }

    // Hooks, called by the frame. `created` runs inside the add or instantiate call, parents first, also when inactive,
    // after all fields of the blueprint are set.
    virtual void created() {}
    virtual void enabled() {}
    virtual void started() {}      // once, before the first update while active
    virtual void fixedUpdate() {}  // each 1/60 s of game time
    virtual void update() {}
    virtual void lateUpdate() {}
    virtual void disabled() {}
    virtual void destroyed() {}      // only if it was created; at the end of the frame
    virtual void fieldsChanged() {}  // a state of the blueprint has set some that have no function to set them
    virtual void applicationPaused(bool isPaused) { (void)isPaused; }
    virtual void applicationFocused(bool hasFocus) { (void)hasFocus; }
    virtual void applicationQuits() {}

private:
    friend class Node;
    friend class World;

    RoutineList& routineList();
    void updateLive();

    Node* owner = nullptr;
    const RecordType* record = nullptr;  // none when the class is not described
    std::uint8_t frameHooks = 0;         // bits of World::FrameHook that the class overrides
    bool enabledFlag = true;
    bool wasCreated = false, wasStarted = false, isLive = false;
    std::int32_t places[4] = {-1, -1, -1, -1};  // in the world's hook lists
    std::unique_ptr<RoutineList> routines;
};

// Which frame hooks T overrides. One that T hides from us counts as overridden.
template <class T>
constexpr std::uint8_t frameHooksOf() {
    using Hook = void (Component::*)();
    std::uint8_t hooks = 0;
    if constexpr (!requires(Hook hook) { hook = &T::started; }) hooks |= 1;
    if constexpr (!requires(Hook hook) { hook = &T::fixedUpdate; }) hooks |= 2;
    if constexpr (!requires(Hook hook) { hook = &T::update; }) hooks |= 4;
    if constexpr (!requires(Hook hook) { hook = &T::lateUpdate; }) hooks |= 8;
    return hooks;
}

template <class T>
const RecordType* recordOf() {
    if constexpr (detail::Described<T>)
        return &static_cast<const RecordType&>(typeOf<T>());
    else
        return nullptr;
}

// What blueprints and look-ups by name know of a component class.
struct ComponentInfo {
    std::string name;
    std::type_index type;
    std::unique_ptr<Component> (*create)();
    const RecordType* (*record)();
    std::uint8_t frameHooks;
    bool (*isInstance)(const Component& component);
};

const ComponentInfo* findComponentClass(std::string_view name);
const ComponentInfo* findComponentClass(const std::type_info& type);
// "StageScreen" for "Game.Stages.StageScreen" too.
const ComponentInfo* findComponentClassByLastName(std::string_view name);
const std::deque<ComponentInfo>& allComponentClasses();
void registerComponentClass(ComponentInfo info);

// Makes a class known to blueprints by name; stands in its .cpp file:
//     static const ComponentClass<StageScreen> stageScreen("StageScreen");
template <class T>
struct ComponentClass {
    explicit ComponentClass(std::string name) {
        registerComponentClass(
            {std::move(name), typeid(T), []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
             &recordOf<T>, frameHooksOf<T>(),
             [](const Component& component) { return dynamic_cast<const T*>(&component) != nullptr; }});
    }
};

}
