/*
 * Turns components on and off, ends them, and keeps the registry that finds their classes by name
 * or type. updateLive folds several flags into one live state and acts when it changes, so its
 * callers need not know the old state. destroy hands the object over to the world, which runs the
 * last hooks and frees it later. The registry is one shared table that registerComponentClass
 * fills and the look-ups read.
 */
#include "engine/world/Component.h"

#include "engine/world/World.h"

namespace engine {

Component::~Component() = default;

World& Component::world() const { return owner->world(); }
const std::string& Component::name() const { return owner->name(); }

void Component::setEnabled(bool isEnabled) {
    enabledFlag = isEnabled;
    updateLive();
}

RoutineList& Component::routineList() {
    if (!routines) routines = std::make_unique<RoutineList>(world());
    return *routines;
}

void Component::updateLive() {
    // wasCreated is tested first, since in a constructor `owner` is still null. isLive changes
    // before the hook runs, so an enabled() that switches itself off gets its disabled().
    bool wanted = wasCreated && enabledFlag && isAlive() && owner->treeActive;
    if (wanted == isLive) return;
    isLive = wanted;
    if (wanted)
        world().enter(*this), world().guarded("enabled", [this] { enabled(); });
    else
        world().leave(*this), world().guarded("disabled", [this] { disabled(); });
}

void Component::destroy() {
    if (!isAlive()) return;
    endLife();
    if (routines) routines->stopAll();
    world().leave(*this);
    auto& parts = owner->parts;
    auto self = std::ranges::find(parts, this, &std::unique_ptr<Component>::get);
    // The world owns it from here, so `this` outlives the erase. isLive stays set, which tells
    // destroyPending to call disabled().
    world().doomedComponents.push_back(std::move(*self));
    parts.erase(self);
}

namespace {

struct ComponentClasses {
    std::deque<ComponentInfo> all;  // stay in their places, and so do the names in the look-ups
    std::unordered_map<std::string_view, const ComponentInfo*> byName, byLastName;
    std::unordered_map<std::type_index, const ComponentInfo*> byType;
};

ComponentClasses& componentClasses() {
    static ComponentClasses classes;
    return classes;
}

const ComponentInfo* find(const auto& index, const auto& key) {
    auto found = index.find(key);
    return found == index.end() ? nullptr : found->second;
}

}

const std::deque<ComponentInfo>& allComponentClasses() { return componentClasses().all; }

void registerComponentClass(ComponentInfo info) {
    assert(!findComponentClass(info.name) && "two component classes of one name");
    auto& classes = componentClasses();
    const ComponentInfo& added = classes.all.emplace_back(std::move(info));
    std::string_view name = added.name;
    classes.byName.emplace(name, &added);
    // For "Game.Stages.StageScreen" the last dot is at 11, leaving "StageScreen"; without a dot,
    // npos + 1 is 0 and the whole name stays. The first class with a given last name keeps it.
    classes.byLastName.emplace(name.substr(name.rfind('.') + 1), &added);
    classes.byType.emplace(added.type, &added);
}

const ComponentInfo* findComponentClass(std::string_view name) { return find(componentClasses().byName, name); }
const ComponentInfo* findComponentClass(const std::type_info& type) {
    return find(componentClasses().byType, std::type_index(type));
}

const ComponentInfo* findComponentClassByLastName(std::string_view name) {
    auto* info = findComponentClass(name);
    return info ? info : find(componentClasses().byLastName, name);
}

}
