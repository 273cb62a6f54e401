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
    bool wanted = wasCreated && enabledFlag && isAlive() && owner->treeActive;
    if (wanted == isLive) return;
    isLive = wanted;
    if (wanted) world().enter(*this), world().guarded("enabled", [this] { enabled(); });
    else world().leave(*this), world().guarded("disabled", [this] { disabled(); });
}

void Component::destroy() {
    if (!isAlive()) return;
    endLife();
    if (routines) routines->stopAll();
    world().leave(*this);
    auto& parts = owner->parts;
    auto self = std::ranges::find(parts, this, &std::unique_ptr<Component>::get);
    world().doomedComponents.push_back(std::move(*self));
    parts.erase(self);
}

namespace {
std::vector<ComponentInfo>& componentClasses() {
    static std::vector<ComponentInfo> all;
    return all;
}
}

const std::vector<ComponentInfo>& allComponentClasses() { return componentClasses(); }

void registerComponentClass(ComponentInfo info) {
    assert(!findComponentClass(info.name) && "two component classes of one name");
    componentClasses().push_back(std::move(info));
}

const ComponentInfo* findComponentClass(std::string_view name) {
    auto& all = componentClasses();
    auto found = std::ranges::find(all, name, &ComponentInfo::name);
    return found == all.end() ? nullptr : &*found;
}

const ComponentInfo* findComponentClass(const std::type_info& type) {
    auto& all = componentClasses();
    auto found = std::ranges::find(all, std::type_index(type), &ComponentInfo::type);
    return found == all.end() ? nullptr : &*found;
}

}
